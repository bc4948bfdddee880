/*
 * Draws the applicant's fields and reports each edit as a whole new `Person`. It keeps no state:
 * the parent owns the person, passes it in and has to store what `onChange` gives, or the typed
 * text is lost. The salutation is a choice among segments; the text fields share one helper for
 * their props.
 */
import { FormInputWrap } from '#/components/form/FormInputWrap';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Segments } from '#/components/screen/Segments';
import { I18n } from '#/core/text/I18n';
import { type faultsOf, type Person, salutations } from './applicationForm';

type Props = {
  /**
   * `salution` counts from 1: the first entry of `salutations` has the value 1, so 0 matches no
   * segment.
   */
  person: Person;
  onChange: (person: Person) => void;
  /**
   * Partial, because the form passes an empty object until the user first tries to submit.
   */
  faults: Partial<ReturnType<typeof faultsOf>>;
  /** Asks for a mail address for the programme's letters. */
  hasEmail: boolean;
  disabled: boolean;
};

/** The fields for the name, company and phone of the person who applies for the partner programme. */
export function ApplicantCard({ person, onChange, faults, hasEmail, disabled }: Props) {
  const t = I18n.t;
  // Builds the props that the text fields have in common. `salution` is excluded because it is a
  // number chosen from segments, not typed text.
  const entry = (name: Exclude<keyof Person, 'salution'>, title: string) => ({
    headTitle: t(title),
    value: person[name],
    editable: !disabled,
    errorMsg: faults[name],
    // Copies the person of this render and replaces one field, so the other fields are kept.
    onChangeText: (text: string) => onChange({ ...person, [name]: text }),
  });
  return (
    <Card title={t('Partner.applicant')}>
      <Field label={t('Partner.salutation')}>
        <Segments
          options={salutations.map((key, index) => ({ value: index + 1, label: t(key) }))}
          value={person.salution}
          disabled={disabled}
          onChange={(salution) => onChange({ ...person, salution })}
        />
      </Field>
      <FormInputWrap {...entry('firstName', 'Partner.firstName')} isRequiedTips maxLength={64} />
      <FormInputWrap {...entry('lastName', 'Partner.lastName')} isRequiedTips maxLength={64} />
      <FormInputWrap {...entry('companyName', 'RegisterIntl.company')} isRequiedTips maxLength={128} />
      <FormInputWrap
        {...entry('mobileNumber', 'RegisterIntl.mobile')}
        isRequiedTips
        maxLength={32}
        keyboardType="phone-pad"
      />
      {hasEmail ? (
        <FormInputWrap
          {...entry('linkManEmail', 'Partner.contactEmail')}
          maxLength={128}
          keyboardType="email-address"
        />
      ) : null}
    </Card>
  );
}
