import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import { businessFocuses, type Focus, industries, OTHERS } from './focus';

type Props = { focus: Focus; onChange: (focus: Focus) => void; disabled?: boolean };

/** Lists on which the user chooses the business of a partner, and any number of industries in which he works. */
export function FocusRows({ focus, onChange, disabled }: Props) {
  const t = I18n.t;
  const toggle = (toggledIndustry: number) => {
    const { industries: chosenIndustries } = focus;
    const newIndustries = chosenIndustries.includes(toggledIndustry)
      ? chosenIndustries.filter((industry) => industry !== toggledIndustry)
      : [...chosenIndustries, toggledIndustry];
    onChange({ ...focus, industries: newIndustries });
  };
  return (
    <>
      <Rows title={t('Partner.businessFocus')}>
        {businessFocuses.map((key, index) => (
          <Row
            key={key}
            title={t(key)}
            ring
            chosen={focus.business === index + 1}
            disabled={disabled}
            onPress={() => onChange({ ...focus, business: index + 1 })}
          />
        ))}
      </Rows>
      <Rows title={t('Partner.industryFocus')}>
        {industries.map((key, index) => (
          <Row
            key={key}
            title={t(key)}
            several
            chosen={focus.industries.includes(index + 1)}
            disabled={disabled}
            onPress={() => toggle(index + 1)}
          />
        ))}
      </Rows>
      {focus.industries.includes(OTHERS) ? (
        <Card>
          <Field label={t('Partner.industryOther')} required>
            <Input
              value={focus.other}
              editable={!disabled}
              maxLength={64}
              onChangeText={(other) => onChange({ ...focus, other })}
            />
          </Field>
        </Card>
      ) : null}
    </>
  );
}
