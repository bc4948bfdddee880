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

const Mark = ({ score }: { score: Score }) => (
  <Text style={[type.label, { color: scoreStyles[score].color }]}>{I18n.t(scoreStyles[score].text)}</Text>
);

const End = ({ type: kind, time }: CheckMark) => (
  <Row icon="map-marker" title={words(kind === 'checkStart' ? 'start' : 'end')} note={momentOf(time)} />
);

function Spot({ spot, onPress }: { spot: NetCheckSpotResult; onPress: () => void }) {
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
      right={<Mark score={singleDotSpeedTestScore(spot)} />}
      onPress={isInterfereOk === undefined ? undefined : onPress}
    />
  );
}

type ChangeProps = { roam: NetCheckRoamEvent; count: number; names: Record<string, string> };

const Change = ({ roam, count, names }: ChangeProps) => (
  <Row
    icon="swap-horizontal"
    title={words('roamNumber', { count })}
    note={
      <View>
        <Text style={type.note}>{momentOf(roam.prevMoment)}</Text>
        {names[roam.prevBssid] || names[roam.nextBssid] ? (
          <Text style={type.text}>
            {`${names[roam.prevBssid] ?? I18n.t('netRoaming.unknownPoint')} → ${names[roam.nextBssid] ?? I18n.t('netRoaming.unknownPoint')}`}
          </Text>
        ) : null}
        <Text style={type.note}>{`${roam.prevBssid} → ${roam.nextBssid}`}</Text>
        <Text style={type.note}>{words('pkgLoss', { count: roam.packetLoss })}</Text>
      </View>
    }
    right={<Mark score={singleRoamingScore(roam)} />}
  />
);

type Props = {
  entries: TimelineEntry[];
  /** The access points' names, by BSSID. */
  pointNames?: Record<string, string>;
  onInterferePress: (spot: NetCheckSpotResult) => void;
};

/** Shows the events of a walk in order. */
export function Timeline({ entries, pointNames = {}, onInterferePress }: Props) {
  const roams = entries.filter(({ type: kind }) => kind === 'roaming');
  return (
    <Rows>
      {entries.map((entry) => {
        if (entry.type === 'speedTest') {
          return <Spot key={`spot ${entry.endTime}`} spot={entry} onPress={() => onInterferePress(entry)} />;
        }
        if (entry.type === 'roaming') {
          return (
            <Change
              key={`change ${entry.prevMoment}`}
              roam={entry}
              count={roams.indexOf(entry) + 1}
              names={pointNames}
            />
          );
        }
        return <End key={entry.type} {...entry} />;
      })}
    </Rows>
  );
}

const styles = StyleSheet.create({ disturbed: { color: Colors.warning5, fontWeight: '600' } });
