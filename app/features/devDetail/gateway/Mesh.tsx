import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getCommonType } from '#/model/catalog/deviceKinds';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { atDevice } from '#/model/onSite/deviceSession';
import { mayWrite } from '#/model/share/isShared';
import { cloudGetZoMesh, cloudSetZoMesh } from '#/services/cloud/deviceState';
import { getKestroZoMesh, setKestroZoMesh } from '#/services/device/mesh';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';

const FIRST_WITH_MESH = 35;

/** Whether other routers can join this one. */
export const hasMesh = ({ item }: DevicePage): boolean =>
  getCommonType(item.productType) === 'QO' &&
  item.devMode === 'ROUTER' &&
  judgeNewVersion(item.softwareVersion, FIRST_WITH_MESH);

/** Reads whether other routers may join this one. */
const readMesh = async (page: DevicePage): Promise<{ isOn?: boolean }> => {
  const { network, fromNimbo, item } = page;
  const { data } = fromNimbo
    ? await atCloud(network, () => cloudGetZoMesh(item.serialNumber))
    : await atDevice(page, (host, sid) => ensureSuccess(getKestroZoMesh(host, sid)));
  // Through the cloud, an empty answer doesn't mean "off".
  return { isOn: data?.rlink_enable || !fromNimbo ? data?.rlink_enable === 'true' : undefined };
};

const writeMesh = async (page: DevicePage, isOn: boolean) => {
  const { network, fromNimbo, item } = page;
  const isSet = async () => (await readMesh(page)).isOn === isOn;
  await (fromNimbo
    ? changeAtCloud(network, () => cloudSetZoMesh(item.serialNumber, isOn), isSet)
    : makeChange(() => atDevice(page, (host, sid) => ensureSuccess(setKestroZoMesh(host, sid, isOn))), isSet));
};

/**
 * Lets the user set whether other routers of the same maker may join this one. Hidden while it can't be read whether
 * they may. Through the cloud (`fromNimbo`), a user who may only look can't change it.
 */
export function Mesh({ page }: { page: DevicePage }) {
  const t = I18n.t;
  const key = [...deviceKey(page), 'mesh'];
  const { data } = useRead(key, () => readMesh(page));
  const { network, fromNimbo } = page;
  const { run, isBusy } = useWrite((isOn: boolean) => writeMesh(page, isOn), key);
  if (data?.isOn === undefined) return null;
  return (
    <Rows>
      <SwitchRow
        title={t('devDetail.mesh')}
        note={t(data.isOn ? 'netInfo.meshCloseTips' : 'netInfo.meshOpenTips')}
        value={data.isOn}
        loading={isBusy}
        disabled={fromNimbo && mayWrite(network) === false}
        onChange={run}
      />
    </Rows>
  );
}
