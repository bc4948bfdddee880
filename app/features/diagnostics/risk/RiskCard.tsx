import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type Tone, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { RiskItem } from './riskCheck';
import { getRisicoDesc, getRisicoSuggestion } from './risks';

const t = I18n.t;

const repairs: Record<string, { tone: Tone; text: string }> = {
  START: { tone: 'primary', text: 'repairing' },
  FINISH: { tone: 'success', text: 'repairSuccess' },
  FAILED: { tone: 'danger', text: 'repairFail' },
};

/** Shows a risk that was found in a network, what to do about it, and how far the cloud has repaired it. */
export function RiskCard({ item }: { item: RiskItem }) {
  const repair = repairs[item.fixState ?? ''];
  const advice = getRisicoSuggestion(item);
  return (
    <Card
      title={item.name}
      more={repair ? <StatusBadge tone={repair.tone} text={t(`smartCheck.${repair.text}`)} /> : undefined}
    >
      <View>
        <Text style={type.note}>{t('smartCheck.risk')}</Text>
        <Text style={type.text}>{getRisicoDesc(item)}</Text>
      </View>
      {advice.length ? (
        <View style={styles.advice}>
          <Text style={type.note}>{t('common.processSuggestion')}</Text>
          {advice.map((line) => (
            <Text key={line} style={type.text}>
              {line}
            </Text>
          ))}
        </View>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({ advice: { gap: 2 } });
