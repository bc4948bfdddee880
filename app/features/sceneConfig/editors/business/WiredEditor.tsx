/*
 * Builds the editor screen for a wired network from three sources: the item's copy in `useItem`,
 * the ports in `usePorts`, and the offer of addresses in `useVlanOffer`. Changes to the item all
 * go through `change`, also those made by `children` and by the offer. Ports are kept apart from
 * the item, and the two are joined only on saving.
 */
import type { ComponentProps, ReactNode } from 'react';
import { Card } from '#/components/screen/Card';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { udfineItemStartId } from '#/model/scene/config/sceneDefaults';
import { withFreeAddresses } from '../address/freeAddresses';
import { useVlanOffer } from '../address/useVlanOffer';
import { CheckedField } from '../CheckedField';
import { PortFields } from '../ports/PortFields';
import { usePorts } from '../ports/usePorts';
import type { WiredParams } from '../routes';
import { EditorScreen } from './EditorScreen';
import { useItem } from './useItem';

type Props = Pick<ComponentProps<typeof EditorScreen>, 'options' | 'riskOf'> & {
  route: { key: string; params: WiredParams };
  /**
   * Used for the ports if the route's `loqDevList` is missing or empty. An empty list is truthy,
   * hence the test of its length.
   */
  gwDevList?: DeviceRecord[];
  vuLinkTlDevPorts?: number[];
  /** The fields below the ports: addresses and limits. */
  children: (item: SceneBusinessItem, change: (fields: Partial<SceneBusinessItem>) => void) => ReactNode;
};

/**
 * Networks that the app proposes have a `keyId` below this start. The answer decides three things
 * together: whether the item keeps its own `isOpen` at the start, whether it can be deleted, and
 * whether a switch replaces the name field.
 */
export const isPreset = ({ keyId }: Pick<SceneBusinessItem, 'keyId'>) => keyId < udfineItemStartId;

/**
 * Lets the user add or edit a wired network: its name, its ports, and the fields that `children` adds. If the app has
 * proposed the network, he can't change its name, but can turn the network on and off.
 */
export function WiredEditor({ route, options, riskOf, gwDevList, vuLinkTlDevPorts, children }: Props) {
  const t = I18n.t;
  // Must come before `useItem`, which copies `initState` on the first render only. A free VLAN
  // found afterwards wouldn't reach the item.
  const params = withFreeAddresses(route.params);
  const { network, fromNimbo, initState, isEdit, allItemList, hasTopoSuccess, isFirstEnter, onlyRead } = params;
  const [item, change] = useItem('lineNet', initState, isPreset);
  const offerVlanAddresses = useVlanOffer(params, change);
  const ports = usePorts(item, params, params.loqDevList?.length ? params.loqDevList : gwDevList);
  const { isOpen, workName } = item;

  // A network that is switched off may be saved without ports. Otherwise the message names the
  // next step: choosing a device while there are no ports to choose from, then at least one port.
  const findFault = () => {
    if (!isOpen || ports.hasPort) return undefined;
    return t(`pageSceneLineNetItem.${ports.canChoose ? 'atLeastOnePort' : 'pleaseSelectDevice'}`);
  };
  // `item` still has the ports with which the editor began, so the present ones from `usePorts`
  // must override them here.
  const save = () => {
    const lineNetCfg = { hasSelectOnePort: ports.hasPort };
    params.getFinalState({ ...item, lineNetCfg, devSelected: ports.devSelected }, ports.marks);
  };
  return (
    <EditorScreen
      route={route}
      item={item}
      marks={ports.marks}
      title={t(`pageSceneLineNetItem.${isEdit ? 'edit' : 'add'}WiredNet`)}
      canDelete={!isPreset(item)}
      options={options}
      riskOf={riskOf}
      fault={findFault()}
      asksFirst={() => offerVlanAddresses(item)}
      onSave={save}
      help="lineNet"
      isHelpOpen={isFirstEnter}
    >
      {isPreset(item) ? (
        <Rows>
          <SwitchRow
            title={workName}
            value={isOpen}
            disabled={onlyRead}
            onChange={(isOn) => change({ isOpen: isOn })}
          />
        </Rows>
      ) : (
        <Card>
          <CheckedField
            label={t('pageSceneWirelessItem.remarkName')}
            required
            value={workName}
            rule="aliasName"
            onChangeText={(name) => change({ workName: name })}
            placeholder={t('pageSceneWirelessItem.remarkNetName')}
          />
        </Card>
      )}
      {isOpen ? (
        <>
          <PortFields
            {...{ ports, network, fromNimbo, workName, allItemList, hasTopoSuccess, gwDevList, vuLinkTlDevPorts }}
          />
          {children(item, change)}
        </>
      ) : null}
    </EditorScreen>
  );
}
