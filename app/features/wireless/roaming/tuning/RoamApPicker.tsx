import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { RoamOptimizeAp } from './RoamOptimizeAp';

type Props = {
  isShow: boolean;
  apList: RoamOptimizeAp[];
  /** The group that is being filled. */
  selectSecondType: string;
  /** Names of the groups. */
  names: Record<string, string>;
  cancelCallBack: () => void;
  successCallBack: (serialNumbers: string[]) => void;
};

const DEVICE_ROW_HEIGHT = 66;

/**
 * Lists all access points, with a tick at those in the group `selectSecondType`. The user changes the ticks and
 * confirms.
 */
function PointList({ apList, selectSecondType, names, successCallBack }: Props) {
  const [chosenSns, setChosenSns] = useState(() =>
    apList.filter(({ optimizeGroup }) => optimizeGroup === selectSecondType).map(({ serialNumber }) => serialNumber),
  );
  // Two rows more, for the row that marks all and the space around the list.
  const height = DEVICE_ROW_HEIGHT * (apList.length + 2);
  return (
    <>
      <View style={[styles.list, { height }]}>
        <MultiSelectList
          items={apList}
          idOf={({ serialNumber }) => serialNumber}
          above={null}
          marked={chosenSns}
          onChange={(ids) => setChosenSns(ids.map(String))}
        >
          {(ap, mark) => {
            const otherGroupName = ap.optimizeGroup !== selectSecondType && names[ap.optimizeGroup ?? ''];
            return (
              <DeviceRow
                device={ap}
                notes={[ap.serialNumber, otherGroupName && I18n.t('roamOptimize.inOther', { name: otherGroupName })]}
                {...mark}
              />
            );
          }}
        </MultiSelectList>
      </View>
      <View style={styles.foot}>
        <Button type="primary" onPress={() => successCallBack(chosenSns)}>
          {I18n.t('common.confirm')}
        </Button>
      </View>
    </>
  );
}

/** Opens a sheet in which the user chooses the access points of a group. */
export const RoamApPicker = (props: Props) => {
  const { isShow, selectSecondType, names, cancelCallBack } = props;
  const title = names[selectSecondType];
  return (
    <ModalSheet isOpen={isShow} position="bottom" label={title} onDismiss={cancelCallBack}>
      <SheetHead title={title} onClose={cancelCallBack} />
      <PointList {...props} />
    </ModalSheet>
  );
};

const styles = StyleSheet.create({
  list: { flexShrink: 1 },
  foot: { padding: space.l },
});
