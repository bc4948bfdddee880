import { Text } from 'react-native';
import type { IconName } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { SceneApplicationItem, SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
import { applicationLines, businessLines, inUse } from './summaryLines';

type Item = { key: string; title: string; icon: IconName; lines: string[] };

const icons: Record<SceneApplicationItem['key'], IconName> = {
  iptv: 'television',
  LoopSwitch: 'sync-alert',
  DhcpSnooping: 'shield-key',
  SsidTimeMng: 'clock',
  flowCtrl: 'gauge',
};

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

/** What the network has been set up for. */
export function SceneSummary({ config, onChange }: { config: SceneWorkConfig; onChange?: () => void }) {
  const t = I18n.t;
  const wireless = inUse(config.wirelessList);
  const wired = inUse(config.lineNetList);
  const applications = inUse(config.applicationList);
  const isEmpty = !wireless.length && !wired.length && !applications.length;
  return (
    <>
      <Card title={t('NetInfoDetail.hasSet')} more={onChange && t('NetInfoDetail.changeSet')} onMore={onChange}>
        {isEmpty ? <Text style={type.text}>{t('NetInfoDetail.nothingSet')}</Text> : null}
      </Card>
      <Block
        title="scene.wireless"
        items={wireless.map((item) => ({
          key: item.key,
          title: item.wireCfg.ssidName,
          icon: 'wifi',
          lines: businessLines(item),
        }))}
      />
      <Block
        title="scene.lineNet"
        items={wired.map((item) => ({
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
