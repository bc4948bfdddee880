/*
 * Turns the state of one port into a title, a row of badges and a line of notes. The first badge
 * is about the link and takes its colour from `linkTone`; the others follow `port.portStatus` in
 * its order, each looked up in `marks`. Nothing is fetched or kept here, so a change shows once
 * the parent passes a new `port`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type Tone, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { type PortMark, powerText, type ShownPort } from '#/model/switch/panelRows';
import { portTitle } from '#/model/switch/portPlace';
import { isLayer3Port, isLinked, isSwitchedOn } from '#/model/switch/portState';
import { groupOf } from './shownPort';

/**
 * Holds text keys, not texts, so that `t` translates them at each drawing. The `Record` type
 * demands an entry for every `PortMark`.
 */
const marks: Record<PortMark, [key: string, tone: Tone]> = {
  arrowtop: ['switch.top', 'primary'],
  prohibit: ['switch.block', 'danger'],
  normal: ['switch.poePower', 'primary'],
  abnormal: ['switch.powerErr', 'danger'],
};

const linkTone = (port: ShownPort): Tone => {
  // An error outranks the link: a port that is on and linked still turns red.
  if (port.errorMsg) return 'danger';
  return isSwitchedOn(port) && isLinked(port) ? 'success' : 'neutral';
};

/**
 * The head of a port's page: its name and group, whether it has a link, and badges that say if it is the uplink, is
 * blocked, or supplies power.
 */
export function PortHead({ port }: { port: ShownPort }) {
  const t = I18n.t;
  const group = groupOf(port);
  const name = portTitle(port);
  // A port that isn't layer 3 puts `false` here, which `filter(Boolean)` drops below, so no stray
  // separator appears.
  const notes = [port.portTypeName, isLayer3Port(port) && t('switch.l3Port')];
  return (
    <View style={styles.head}>
      <View style={styles.badges}>
        <Text role="heading" style={type.title}>
          {group ? `${name} ${t('switch.aggrPortIs5', { aggregate_portEn: group })}` : name}
        </Text>
        <StatusBadge tone={linkTone(port)} text={port.LinkName} />
        {port.portStatus.map((mark) => {
          const [key, tone] = marks[mark];
          // Only the mark `normal` gets the power added, and only if `powerUsed` is filled.
          const power = mark === 'normal' && port.powerUsed ? ` ${powerText(port.powerUsed)}` : '';
          return <StatusBadge key={mark} tone={tone} text={t(key) + power} />;
        })}
      </View>
      <Text style={type.note}>{notes.filter(Boolean).join(' · ')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { gap: space.xs },
  badges: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
});
