import { Text } from 'react-native';
import type { IconName } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { SceneApplicationItem, SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
import { applicationLines, businessLines, itemsInUse } from './summaryLines';

type Item = { key: string; title: string; icon: IconName; lines: string[] };

const icons: Record<SceneApplicationItem['key'], IconName> = {
  iptv: 'television',
  LoopSwitch: 'sync-alert',
  DhcpSnooping: 'shield-key',
  SsidTimeMng: 'clock',
  flowCtrl: 'gauge',
};

/** Lists the items of one kind, with their number in the title. Draws nothing without any. */
const Block = ({ title, items }: { title: string; items: Item[] }) =>
  items.length ? (
    <Rows
      head={
        <Text role="heading" style={type.header}>
          {`${I18n.t(title)} (${items.length})`}
        </Text>
      }
    >
      {items.map(({ key, title: name, icon, lines }) => (
        <Row key={key} icon={icon} title={name} note={lines.join('\n')} />
      ))}
    </Rows>
  ) : null;

/**
 * Lists what is set up on the network: its Wi-Fis, its wired networks, and applications such as television. With
 * `onChange` the user can change that.
 */
export function SceneSummary({ config, onChange }: { config: SceneWorkConfig; onChange?: () => void }) {
  const t = I18n.t;
  const wifis = itemsInUse(config.wirelessList);
  const wiredNetworks = itemsInUse(config.lineNetList);
  const applications = itemsInUse(config.applicationList);
  const isEmpty = !wifis.length && !wiredNetworks.length && !applications.length;
  return (
    <>
      <Card title={t('NetInfoDetail.hasSet')} more={onChange && t('NetInfoDetail.changeSet')} onMore={onChange}>
        {isEmpty ? <Text style={type.text}>{t('NetInfoDetail.nothingSet')}</Text> : null}
      </Card>
      <Block
        title="scene.wireless"
        items={wifis.map((item) => ({
          key: item.key,
          title: item.wireCfg.ssidName,
          icon: 'wifi',
          lines: businessLines(item),
        }))}
      />
      <Block
        title="scene.lineNet"
        items={wiredNetworks.map((item) => ({
          key: item.key,
          title: item.workName,
          icon: 'ethernet',
          lines: businessLines(item),
        }))}
      />
      <Block
        title="NetInfoDetail.businessApp"
        items={applications.map((item) => ({
          key: item.key,
          title: item.workName,
          icon: icons[item.key],
          lines: applicationLines(item, config),
        }))}
      />
    </>
  );
}
