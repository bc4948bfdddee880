/*
 * Turns a plan into at most two groups of rows, Wi-Fis first and wired networks second. Both lists
 * pass through `inUse`, and both kinds of item share `rowFor`, which gets its note from `noteOf`.
 * A group with no item in use is left out together with its title.
 */
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { ScenePlan } from './routes';

/**
 * A list missing from the plan counts as empty.
 */
const inUse = (items: SceneBusinessItem[] = []) => items.filter(({ enable, isOpen }) => enable && isOpen);

/**
 * Without an `ipaddr` the result is an empty string, which `noteOf` drops.
 */
const addressOf = ({ ipRange: { ipaddr, netMask } }: SceneBusinessItem) =>
  ipaddr ? `${ipaddr}/${cacuNetMaskNum(netMask)}` : '';

/**
 * The type is tested first, so `wireCfg` isn't read for other kinds of item.
 */
const isOpenToAll = ({ workType, wireCfg }: SceneBusinessItem) => workType === 'wireless' && !wireCfg.ssidPassword;

type Props = Partial<ScenePlan> & {
  /** The network has a gateway, which gives out the addresses. */
  hasAddresses?: boolean;
};

/**
 * Lists the Wi-Fis and wired networks that were set up, with their VLANs and, if there is a gateway, their addresses.
 */
export const PlanRows = ({ wirelessList, lineNetList, hasAddresses }: Props) => {
  const wifis = inUse(wirelessList);
  const wiredNetworks = inUse(lineNetList);
  // The filter removes `false` and empty strings, so no blank line appears. An open Wi-Fi with an
  // address gets two lines, one with a password only the address.
  const noteOf = (item: SceneBusinessItem) =>
    [hasAddresses && addressOf(item), isOpenToAll(item) && I18n.t('pageSceneWirelessItem.openWifi')]
      .filter(Boolean)
      .join('\n');
  const rowFor = (item: SceneBusinessItem, icon: string, title: string) => (
    <Row key={`${item.key} ${item.keyId}`} icon={icon} title={title} note={noteOf(item)} value={`VLAN ${item.vlan}`} />
  );
  return (
    <>
      {wifis.length ? (
        <Rows title={I18n.t('sceneSetSuccess.wireless')}>
          {wifis.map((wifi) => rowFor(wifi, 'wifi', wifi.wireCfg.ssidName || wifi.workName))}
        </Rows>
      ) : null}
      {wiredNetworks.length ? (
        <Rows title={I18n.t('sceneSetSuccess.wired')}>
          {wiredNetworks.map((item) => rowFor(item, 'ethernet', item.workName))}
        </Rows>
      ) : null}
    </>
  );
};
