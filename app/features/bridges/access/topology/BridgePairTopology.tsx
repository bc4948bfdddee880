import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { WdsPair } from '#/services/device/bridges/bridgeRecords';
import { getApInfo, getGroupName } from '../bridgeNames';
import { BridgeFace, face, MissingFace, missingEnd } from './BridgeFace';
import { Links } from './Links';
import { shownQuality } from './quality';

type Props = Pick<WdsPair, 'deviceList' | 'rssiQuality' | 'createTime'> & {
  /** Its place in the list. */
  index: string | number;
  /** If the other end is missing: the user has restarted it. */
  isRestarting?: boolean;
  /** Shows an arrow. */
  showDetail?: boolean;
  onPress?: () => void;
};

/**
 * Shows one group of linked wireless bridges as a card in a list: its bridges, the quality of their link, and since
 * when they are linked. A press calls `onPress`.
 */
export function BridgePairTopology({ deviceList, rssiQuality, createTime, index, ...props }: Props) {
  const { isRestarting, showDetail, onPress } = props;
  const recorderBridge = getApInfo(deviceList) ?? deviceList[0];
  const cameraBridges = deviceList.filter((device) => device !== recorderBridge);
  const { name, tone } = shownQuality(rssiQuality);
  return (
    <Card
      title={getGroupName(deviceList, index)}
      badge={cameraBridges.length ? <StatusBadge text={name} tone={tone} /> : null}
      more={showDetail ? <Iconfont name="youbian" size={20} color={Colors.text3} /> : undefined}
      onPress={onPress}
    >
      {recorderBridge ? (
        <Links
          faces={face}
          near={<BridgeFace device={recorderBridge} />}
          far={
            cameraBridges.length
              ? cameraBridges.map((device) => ({
                  key: device.sn,
                  colour: shownQuality(device.linkQuality).line,
                  row: <BridgeFace device={device} />,
                }))
              : [
                  {
                    key: 'none',
                    colour: missingEnd(isRestarting).colour,
                    row: <MissingFace isRestarting={isRestarting} />,
                  },
                ]
          }
        />
      ) : null}
      {cameraBridges.length ? (
        <Text style={type.note}>{I18n.t('netBridgeMng.linkedSince', { time: createTime })}</Text>
      ) : null}
    </Card>
  );
}

export const OtherEndMissing = ({ isRestarting }: { isRestarting?: boolean }) => (
  <View style={styles.missing}>
    <Text style={[type.text, { color: missingEnd(isRestarting).colour }]}>{missingEnd(isRestarting).text}</Text>
  </View>
);

const styles = StyleSheet.create({
  missing: { minHeight: 48, justifyContent: 'center', paddingLeft: space.xs },
});
