import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { getCommonType } from '#/model/catalog/deviceKinds';
import { atDevice } from '#/model/onSite/deviceSession';
import { inGroup } from '#/model/settings/inGroup';
import { cloudGetZoMesh, cloudSetZoMesh } from '#/services/cloud/deviceState';
import { getKestroZoMesh, setKestroZoMesh } from '#/services/device/mesh';
import { demand } from '../common/access';
import type { DevicePage } from '../common/devicePage';
import { mayChange } from '../common/mayChange';
import { deviceKey } from '../common/useDevice';

const FIRST_WITH_MESH = 35;

export const hasMesh = ({ item }: DevicePage): boolean =>
  getCommonType(item.productType) === 'QO' &&
  item.devMode === 'ROUTER' &&
  judgeNewVersion(item.softwareVersion, FIRST_WITH_MESH);

const read = async (page: DevicePage): Promise<{ isOn?: boolean }> => {
  const { network, fromNimbo, item } = page;
  const { data } = fromNimbo
    ? demand(await inGroup(network, () => cloudGetZoMesh(item.serialNumber)))
    : await atDevice(page, async (host, sid) => demand(await getKestroZoMesh(host, sid)));
  // Through the cloud an empty answer says nothing.
  return { isOn: data?.rlink_enable || !fromNimbo ? data?.rlink_enable === 'true' : undefined };
};

const write = async (page: DevicePage, isOn: boolean) => {
  const { network, fromNimbo, item } = page;
  if (fromNimbo) demand(await inGroup(network, () => cloudSetZoMesh(item.serialNumber, isOn)));
  else await atDevice(page, async (host, sid) => demand(await setKestroZoMesh(host, sid, isOn)));
};

/** Whether a router lets others of its maker join it. */
export function Mesh({ page }: { page: DevicePage }) {
  const t = I18n.t;
  const key = [...deviceKey(page), 'mesh'];
  const { data } = useRead(key, () => read(page));
  const { network, fromNimbo } = page;
  const { run, isBusy } = useWrite((isOn: boolean) => write(page, isOn), key);
  const change = async (isOn: boolean) => {
    if (!fromNimbo || (await mayChange(network))) run(isOn);
  };
  if (data?.isOn === undefined) return null;
  return (
    <Rows>
      <SwitchRow
        title={t('devDetail.mesh')}
        note={t(data.isOn ? 'netInfo.meshCloseTips' : 'netInfo.meshOpenTips')}
        value={data.isOn}
        loading={isBusy}
        onChange={(isOn) => void change(isOn)}
      />
    </Rows>
  );
}
