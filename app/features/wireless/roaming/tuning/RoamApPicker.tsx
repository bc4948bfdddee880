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

function Choice({ apList, selectSecondType, names, successCallBack }: Props) {
  const [chosen, choose] = useState(() =>
    apList.flatMap(({ optimizeGroup, serialNumber }) => (optimizeGroup === selectSecondType ? [serialNumber] : [])),
  );
  return (
    <>
      <View style={[styles.list, { height: DEVICE_ROW_HEIGHT * (apList.length + 2) }]}>
        <MultiSelectList
          items={apList}
          idOf={({ serialNumber }) => serialNumber}
          above={null}
          marked={chosen}
          onChange={(ids) => choose(ids.map(String))}
        >
          {(ap, mark) => {
            const elsewhere = ap.optimizeGroup !== selectSecondType && names[ap.optimizeGroup ?? ''];
            return (
              <DeviceRow
                device={ap}
                notes={[ap.serialNumber, elsewhere && I18n.t('roamOptimize.inOther', { name: elsewhere })]}
                {...mark}
              />
            );
          }}
        </MultiSelectList>
      </View>
      <View style={styles.foot}>
        <Button type="primary" onPress={() => successCallBack(chosen)}>
          {I18n.t('common.confirm')}
        </Button>
      </View>
    </>
  );
}

/** Chooses the access points of one group. */
export const RoamApPicker = (props: Props) => {
  const { isShow, selectSecondType, names, cancelCallBack } = props;
  const title = names[selectSecondType];
  return (
    <ModalSheet isOpen={isShow} position="bottom" label={title} onDismiss={cancelCallBack}>
      <SheetHead title={title} onClose={cancelCallBack} />
      <Choice {...props} />
    </ModalSheet>
  );
};

const styles = StyleSheet.create({
  list: { flexShrink: 1 },
  foot: { padding: space.l },
});
