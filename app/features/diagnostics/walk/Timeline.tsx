import { StyleSheet, Text, View } from 'react-native';
import { Pieces } from '#/components/screen/Pieces';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { dayPattern, formatDateTime } from '#/core/helpers/format';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { interferenceText, rssiMapText } from './overviews';
import { scoreStyles } from './ScoreBadge';
import { type Score, singleDotSpeedTestScore, singleRoamingScore, type TimelineEntry } from './scores';
import type { CheckMark, NetCheckRoamEvent, NetCheckSpotResult } from './walkTypes';

const words = (key: string, params?: object) => I18n.t(`NetCheck.${key}`, params);
const momentOf = (time: number) => formatDateTime(time, dayPattern('MM-dd hh:mm:ss'));

const ScoreText = ({ score }: { score: Score }) => (
  <Text style={[type.label, { color: scoreStyles[score].color }]}>{I18n.t(scoreStyles[score].text)}</Text>
);

/** Shows where the walk started or ended. */
const EndRow = ({ type: kind, time }: CheckMark) => (
  <Row icon="map-marker" title={words(kind === 'checkStart' ? 'start' : 'end')} note={momentOf(time)} />
);

/**
 * Shows the result of a speed test that the user made on a walk through the building. A press opens the other Wi-Fis
 * that disturb the spot, if that was measured.
 */
function SpotRow({ spot, onPress }: { spot: NetCheckSpotResult; onPress: () => void }) {
  const { isInterfereOk, rssi } = spot;
  const rates = { down: withUnit(spot.downloadSpeed, 'Mbps'), up: withUnit(spot.uploadSpeed, 'Mbps') };
  return (
    <Row
      icon="speedometer"
      title={spot.remark}
      note={
        <View>
          <Text style={type.note}>{momentOf(spot.endTime)}</Text>
          <Pieces pieces={words('rates', rates).split(' · ')} />
          <Text style={type.note}>{labelled(words('signal'), rssiMapText(rssi))}</Text>
          <Text style={[type.note, isInterfereOk === false && styles.disturbed]}>
            {labelled(words('interference'), interferenceText(spot))}
          </Text>
        </View>
      }
      right={<ScoreText score={singleDotSpeedTestScore(spot)} />}
      onPress={isInterfereOk === undefined ? undefined : onPress}
    />
  );
}

type RoamRowProps = { roam: NetCheckRoamEvent; count: number; names: Record<string, string> };

/**
 * Shows a change of access point. `count`: the number of this change, from 1. `names`: the access points' names, by
 * BSSID.
 */
const RoamRow = ({ roam, count, names }: RoamRowProps) => {
  const { prevBssid, nextBssid } = roam;
  const nameOf = (bssid: string) => names[bssid] ?? I18n.t('netRoaming.unknownPoint');
  const isAnyNamed = names[prevBssid] || names[nextBssid];
  return (
    <Row
      icon="swap-horizontal"
      title={words('roamNumber', { count })}
      note={
        <View>
          <Text style={type.note}>{momentOf(roam.prevMoment)}</Text>
          {isAnyNamed ? <Text style={type.text}>{`${nameOf(prevBssid)} → ${nameOf(nextBssid)}`}</Text> : null}
          <Text style={type.note}>{`${prevBssid} → ${nextBssid}`}</Text>
          <Text style={type.note}>{words('pkgLoss', { count: roam.packetLoss })}</Text>
        </View>
      }
      right={<ScoreText score={singleRoamingScore(roam)} />}
    />
  );
};

type Props = {
  entries: TimelineEntry[];
  /** The access points' names, by BSSID. */
  pointNames?: Record<string, string>;
  onInterferePress: (spot: NetCheckSpotResult) => void;
};

/**
 * Lists what happened on a walk through the building, in its order: the speed tests, the changes of access point, and
 * if `entries` has them, the start and the end.
 */
export function Timeline({ entries, pointNames = {}, onInterferePress }: Props) {
  const roams = entries.filter(({ type: kind }) => kind === 'roaming');
  return (
    <Rows>
      {entries.map((entry) => {
        if (entry.type === 'speedTest') {
          return <SpotRow key={`spot ${entry.endTime}`} spot={entry} onPress={() => onInterferePress(entry)} />;
        }
        if (entry.type === 'roaming') {
          return (
            <RoamRow
              key={`change ${entry.prevMoment}`}
              roam={entry}
              count={roams.indexOf(entry) + 1}
              names={pointNames}
            />
          );
        }
        return <EndRow key={entry.type} {...entry} />;
      })}
    </Rows>
  );
}

const styles = StyleSheet.create({ disturbed: { color: Colors.warning5, fontWeight: '600' } });
