import { type ReactNode, useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import { keepAwake } from '#/platform/keepAwake';
import { ActivityIndicator } from '../kit/ActivityIndicator';
import { fill, space, type } from '../theme';
import { Card } from './Card';
import { FigureText } from './FigureText';
import { Row } from './Row';
import { Rows } from './Rows';

type Props = {
  /** 0 to 100; undefined if unknown. */
  percent?: number;
  /** In place of the percentage: the seconds that are left. */
  figure?: string;
  /** What happens now. */
  title: string;
  /** Which step that is, and how long it may take. */
  note?: ReactNode;
  /** The run ends when its page closes, and stops while the phone sleeps. */
  needsPhone?: boolean;
  /** More `Row`s, such as how the run affects the network's users. */
  children?: ReactNode;
};

/** Also for the sign that replaces the ring at the end. */
export const RING_SIZE = 132;
const RING_LINE_WIDTH = 8;
const radius = (RING_SIZE - RING_LINE_WIDTH) / 2;
const circumference = 2 * Math.PI * radius;

/** Draws a ring that closes as the percentage grows. */
function Ring({ percent }: { percent: number }) {
  const line = { cx: RING_SIZE / 2, cy: RING_SIZE / 2, r: radius, strokeWidth: RING_LINE_WIDTH, fill: 'none' };
  return (
    <Svg width={RING_SIZE} height={RING_SIZE} aria-hidden style={styles.turned}>
      <Circle {...line} stroke={Colors.line2} />
      {percent ? (
        <Circle
          {...line}
          stroke={Colors.primary5}
          strokeLinecap="round"
          strokeDasharray={[(circumference * percent) / 100, circumference]}
        />
      ) : null}
    </Svg>
  );
}

/**
 * Shows how far a task of some minutes is and what happens now. A ring holds the percentage, or `figure`, such as the
 * seconds that are left. By default it says that the user may leave the page. With `needsPhone` the task needs the
 * phone, which is kept awake until the task is done.
 */
export function RunProgress({ percent, figure, title, note, needsPhone = false, children }: Props) {
  const shownPercent = percent === undefined ? undefined : Math.round(Math.min(Math.max(percent, 0), 100));
  const keepsAwake = needsPhone && shownPercent !== 100;
  useEffect(() => (keepsAwake ? keepAwake() : undefined), [keepsAwake]);
  return (
    <>
      <Card>
        <View style={styles.run}>
          <View
            accessible
            role="progressbar"
            aria-label={title}
            aria-valuemin={0}
            aria-valuemax={100}
            aria-valuenow={shownPercent}
            aria-valuetext={figure}
            style={styles.ring}
          >
            {shownPercent === undefined && !figure ? (
              <ActivityIndicator size="large" />
            ) : (
              <>
                <Ring percent={shownPercent ?? 0} />
                <View style={[fill, styles.ring]}>
                  <FigureText isNarrow text={figure ?? withUnit(shownPercent ?? 0, '%')} />
                </View>
              </>
            )}
          </View>
          <View style={styles.words}>
            <Text role="heading" aria-live="polite" style={styles.title}>
              {title}
            </Text>
            {note ? <Text style={styles.note}>{note}</Text> : null}
          </View>
        </View>
      </Card>
      {!needsPhone || children ? (
        <Rows>
          {needsPhone ? null : (
            <Row icon="cloud-check" title={I18n.t('components.runGoesOn')} note={I18n.t('components.runGoesOnNote')} />
          )}
          {children}
        </Rows>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  run: { alignItems: 'center', gap: space.xl, paddingVertical: space.l },
  ring: { width: RING_SIZE, height: RING_SIZE, alignItems: 'center', justifyContent: 'center' },
  turned: { transform: [{ rotate: '-90deg' }] },
  words: { alignItems: 'center', gap: 6 },
  title: { ...type.title, textAlign: 'center' },
  note: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
