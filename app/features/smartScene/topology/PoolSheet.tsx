import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { BoundOnlyNotice } from '#/components/network/BoundOnlyNotice';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { askToLeave } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type Pool, PoolFields } from '../area/PoolFields';
import { hasSent } from '../area/saveWifi';
import type { PoolDraft } from './changeBusiness';

type Props = {
  network: NetworkRecord;
  /** The business to edit. Undefined while the sheet is closed. */
  business?: SceneBusinessItem;
  canSetDhcpPosition: boolean;
  /** The edited addresses. Undefined until the user changes something. */
  editedPool?: Pool;
  onEdit: (pool: Pool) => void;
  draft: PoolDraft;
  isBusy: boolean;
  onSave: (business: SceneBusinessItem, pool: Pool) => void;
  onClosed: () => void;
};

type FormProps = Omit<Props, 'onClosed'> & { business: SceneBusinessItem };

const poolOf = ({ ipRange, dhcpPosition }: SceneBusinessItem): Pool => ({ ipRange, dhcpPosition });

/**
 * Shows fields for the addresses that the clients in a VLAN get, and a button that saves them. The button works only
 * after a change.
 */
function PoolForm({ network, business, canSetDhcpPosition, editedPool, onEdit, draft, isBusy, onSave }: FormProps) {
  // `business` may be read again while the form is open.
  const [businessBefore] = useState(business);
  const poolBefore = poolOf(businessBefore);
  const pool = editedPool ?? poolBefore;
  const isUnchanged = CompareTwoObj(pool, poolBefore) && !hasSent(draft);
  return (
    <>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.fields} keyboardShouldPersistTaps="handled">
        <PoolFields
          value={pool}
          onChange={(change) => onEdit({ ...pool, ...change })}
          canSetDhcpPosition={canSetDhcpPosition}
        />
        <BoundOnlyNotice network={network} />
        <Text style={type.note}>{I18n.t('SmartSceneBusinessTopo.poolEffect')}</Text>
      </ScrollView>
      <View style={styles.foot}>
        <Button type="primary" loading={isBusy} disabled={isUnchanged} onPress={() => onSave(businessBefore, pool)}>
          {I18n.t('common.save')}
        </Button>
      </View>
    </>
  );
}

/**
 * Opens a sheet in which the user changes the addresses that the clients in a VLAN get. Asks him before the sheet
 * closes with unsaved changes.
 */
export function PoolSheet({ business, onClosed, ...form }: Props) {
  const title = I18n.t('SmartSceneBusinessTopo.addressesOf', { vlan: business?.vlan });
  const { draft, editedPool, isBusy } = form;
  const isChanged = !!business && !!editedPool && !CompareTwoObj(editedPool, poolOf(business));
  const unsaved = !isBusy && (isHalfMade(draft) ? 'halfMade' : isChanged);
  const askFirst = unsaved ? () => void askToLeave(onClosed, unsaved) : undefined;
  return (
    <ModalSheet
      isOpen={!!business}
      position="bottom"
      label={title}
      onBack={askFirst}
      backdropPressToClose={!askFirst}
      swipeToClose={!askFirst}
      onDismiss={onClosed}
    >
      {(close) => (
        <>
          <SheetHead title={title} onClose={askFirst ?? close} />
          {business ? <PoolForm business={business} {...form} /> : null}
        </>
      )}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  scroll: { flexShrink: 1, paddingHorizontal: space.l },
  fields: { gap: space.m, paddingBottom: space.l },
  foot: { gap: space.m, padding: space.l },
});
