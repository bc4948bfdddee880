import { useCallback, useMemo, useState } from 'react';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { type ScreenProps, setParams } from '#/core/navigation';
import { plainModel } from '#/core/productTypes';
import { useRead } from '#/core/useRead';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import { getMasterDev } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import DeviceBasics from '../common/DeviceBasics';
import { DeviceFrame } from '../common/DeviceFrame';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';
import { SwitchPorts } from './SwitchPorts';
import type { SwitchSession } from './session';
import { switchInUse } from './switchInUse';

type Route = ScreenProps<'DevDetailInfo'>['route'];

/** Whether the cloud can read and set a managed switch, which isn't so for all. */
const isNewSwitch = async ({ network, item }: DevicePage) => {
  const models: string[] = deviceTypeList.SWITCH;
  const isListed = models.includes(plainModel(item.productClass));
  // Throws after a refusal, so that the last known result stays.
  const { result } = await ensureSuccess(callInTenant(network, () => getMasterDev(item.serialNumber)));
  return { isNew: isListed && !!result?.newSwitch };
};

/** The page of a switch whose ports can be read. `isNew`: a managed switch that the cloud can read and set. */
function SwitchPage({ route, isNew = false }: { route: Route; isNew?: boolean }) {
  const { params } = route;
  const { onPressRefsh } = params;
  const [device] = useState(() => switchInUse(params, isNew));
  // Renaming and restarting use the switch's login, too.
  const page = useMemo(() => ({ ...params, item: device.item }), [params, device]);
  const { key, name } = route;
  // Tools find these functions in the page's parameters.
  const onOpen = useCallback(
    ({ refresh, amend }: SwitchSession) =>
      setParams({ key, name }, { onPressRefsh: refresh, amendPort: amend, isNewSwitch: isNew }),
    [key, name, isNew],
  );
  return (
    <DeviceFrame page={page} mayRemove onRefresh={onPressRefsh && (() => void onPressRefsh())}>
      <SwitchPorts device={device} readKey={[...deviceKey(page), 'panel']} onOpen={onOpen} />
    </DeviceFrame>
  );
}

/** The page of a managed switch: with its ports if the cloud can read them, else only with its basics. */
function ManagedSwitch({ route }: { route: Route }) {
  const key = [...deviceKey(route.params), 'isNewSwitch'];
  const { data, isPending, errorUpdateCount } = useRead(key, () => isNewSwitch(route.params));
  if (isPending && !errorUpdateCount) {
    return (
      <Screen>
        <Skeleton />
      </Screen>
    );
  }
  return data?.isNew ? <SwitchPage route={route} isNew /> : <DeviceBasics route={route} />;
}

/**
 * The page of a switch, and of every device that has none of its own. "LOQ" are smart switches, "FEP" and "SWITCH"
 * managed ones.
 */
export default function DevDetailInfo({ route }: { route: Route }) {
  const { item, fromNimbo } = route.params;
  // Another device may be opened on the same screen.
  const key = `${item.serialNumber} ${fromNimbo}`;
  if (item.productType === 'LOQ' || item.productType === 'FEP') return <SwitchPage key={key} route={route} />;
  if (item.productType === 'SWITCH' && fromNimbo) return <ManagedSwitch key={key} route={route} />;
  return <DeviceBasics key={key} route={route} />;
}
