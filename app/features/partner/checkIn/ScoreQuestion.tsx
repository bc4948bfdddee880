import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Slider } from '#/components/kit/Slider';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { SingleSelection } from '#/features/account';
import { scoreChoices, scoreSteps, type WorkshopScoreRule } from './questions';

type Props = { rule: WorkshopScoreRule; points: number; isMissing: boolean; onChange: (points: number) => void };

/**
 * Asks how many points the user gives the event: on a slider or, if the rule has another type, as a choice of scores.
 */
export function ScoreQuestion({ rule, points, isMissing, onChange }: Props) {
  const { title = '' } = rule;
  if (rule.type !== 1) {
    const choices = scoreChoices(rule);
    return (
      <SingleSelection
        fontName="starfill"
        title={title}
        required
        isMissing={isMissing}
        selectionList={choices.map(String)}
        value={choices.indexOf(points) + 1}
        selectChange={(number) => onChange(choices[number - 1] ?? 0)}
      />
    );
  }
  const { step, first, last } = scoreSteps(rule);
  return (
    <Card>
      <View style={styles.head}>
        <Iconfont name="starfill" size={24} color={Colors.primary5} />
        <Text role="heading" style={styles.title}>
          {title}
          <Text style={{ color: Colors.danger5 }}> *</Text>
        </Text>
      </View>
      {isMissing ? (
        <Text role="alert" style={{ ...type.note, color: Colors.danger5 }}>
          {I18n.t('components.required')}
        </Text>
      ) : null}
      <Text style={type.text}>{labelled(I18n.t('Workshop.score'), points || '–')}</Text>
      <Slider
        min={first}
        max={last}
        step={1}
        value={points / step}
        accessibilityLabel={title}
        onChange={(index) => onChange(Number((index * step).toFixed(6)))}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', gap: space.s },
  title: { ...type.name, flex: 1 },
});
