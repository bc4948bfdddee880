import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { LongRows } from '#/components/screen/LongRows';
import { NoData } from '#/components/screen/NoData';
import { SearchField } from '#/components/screen/SearchField';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { AccessPoint } from './accessPoints';
import { explain } from './explain';

type Props = {
  points: AccessPoint[];
  /** The name of the edited group. */
  ownName: string;
  chosenSns: string[];
  onChange: (sns: string[]) => void;
};

const words = (key: string, params?: object) => I18n.t(`StaLoadBalance.${key}`, params);

const titleOf = ({ productClass, aliasName, serialNumber }: AccessPoint) =>
  `${productClass || serialNumber}${aliasName ? ` (${aliasName})` : ''}`;

/**
 * Lists access points with a search field. A press adds an access point to the edited group or removes it. If it is in
 * another group, a message says so instead.
 */
function PointList({ points, ownName, chosenSns, onChange }: Props) {
  const [typedText, setTypedText] = useState('');
  const [searchText, setSearchText] = useState('');
  const foundPoints = points.filter(
    ({ aliasName, serialNumber }) => aliasName.includes(searchText) || serialNumber.includes(searchText),
  );
  const isInOtherGroup = ({ groupName }: AccessPoint) => !!groupName && groupName !== ownName;
  const toggle = (point: AccessPoint) => {
    const { serialNumber, aliasName, groupName } = point;
    if (isInOtherGroup(point)) {
      return explain(words('deviceExist', { name: aliasName || serialNumber, groupName }));
    }
    const isChosen = chosenSns.includes(serialNumber);
    onChange(isChosen ? chosenSns.filter((sn) => sn !== serialNumber) : [...chosenSns, serialNumber]);
  };
  return (
    <>
      <SearchField
        value={typedText}
        onChangeText={(text) => {
          setTypedText(text);
          setSearchText('');
        }}
        onSubmitEditing={() => setSearchText(typedText)}
        placeholder={words('laodSearchTips')}
        style={styles.search}
      />
      <View style={styles.list}>
        <LongRows
          data={foundPoints}
          extraData={chosenSns}
          ListEmptyComponent={<NoData />}
          keyExtractor={({ serialNumber }) => serialNumber}
          renderRow={(point) => {
            const { serialNumber, localIp, isSupport, reson, groupName } = point;
            const isChosen = chosenSns.includes(serialNumber);
            return (
              <DeviceRow
                device={point}
                name={titleOf(point)}
                notes={[
                  isSupport ? '' : reson,
                  labelled('SN', serialNumber),
                  labelled('IP', localIp || '--'),
                  groupName ? labelled(words('loadGroup'), groupName) : words('noGroup'),
                ]}
                several
                chosen={isChosen}
                // A chosen access point can always be removed, and one of another group says so when pressed.
                disabled={!isSupport && !isChosen && !isInOtherGroup(point)}
                onPress={() => toggle(point)}
              />
            );
          }}
        />
      </View>
    </>
  );
}

/**
 * Opens a sheet in which the user chooses the access points of a load balancing group. Each press changes the group at
 * once.
 */
export const MemberPicker = ({ isOpen, onClose, ...list }: Props & { isOpen: boolean; onClose: () => void }) => (
  <ModalSheet
    isOpen={isOpen}
    position="bottom"
    swipeToClose={false}
    label={words('selectAPMembers')}
    onDismiss={onClose}
    style={styles.sheet}
  >
    <SheetHead
      title={words('selectAPMembers')}
      onClose={onClose}
      right={
        <Button type="text" size="small" onPress={onClose}>
          {I18n.t('common.confirm')}
        </Button>
      }
    />
    <PointList {...list} />
  </ModalSheet>
);

const styles = StyleSheet.create({
  sheet: { height: 400, backgroundColor: Colors.bg3 },
  search: { paddingHorizontal: space.l, paddingBottom: space.s },
  list: { flex: 1, backgroundColor: Colors.bg1 },
});
