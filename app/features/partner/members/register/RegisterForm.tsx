/*
 * Holds the whole application while it is filled in, checks it and sends it. Text, focus and
 * picture live in `form`, while the country, distributor and sales person live in
 * `useDistributor`; `faultsOf` and `toRecord` bring the two together. Submitting checks first and
 * sends if there are no faults, and success replaces the form with the outcome. The first values
 * are kept beside the current ones, so that "Back" can tell whether anything would be lost.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { backTo } from '../backTo';
import { FocusRows } from '../FocusRows';
import { PictureField } from '../PictureField';
import { ApplicantCard } from './ApplicantCard';
import { APPLICATION_KEY, type PartnerApplication, sendApplication } from './application';
import { faultsOf, firstForm, toRecord } from './applicationForm';
import { DistributorCard } from './DistributorCard';
import { type Distributor, useDistributor } from './useDistributor';

type Props = {
  route: { key: string };
  account: string;
  /** An application that was returned. */
  before?: PartnerApplication;
  firstDistributor: Distributor;
  routeName?: string;
};

/** What is read again gives new objects for the same choice. */
const codesOf = ({ country, vad, sale }: Distributor) => [country?.code, vad?.companyCode, sale?.userId].join();

/**
 * The form with which a company applies for the partner programme, for the first time or again. `routeName`: the screen
 * to which the way back leads, if not to the one before.
 */
export function RegisterForm({ route, account, before, firstDistributor, routeName }: Props) {
  const t = I18n.t;
  // Made once and kept, because `form !== initialForm` below compares the objects themselves. An
  // edit makes a new object, so a text that is changed and then restored still counts as a change.
  const [initialForm] = useState(() => firstForm(before));
  const [form, setForm] = useState(initialForm);
  // When the application is read again, `firstDistributor` changes. The user's changes count from the first one.
  const [initialDistributor] = useState(firstDistributor);
  const distributor = useDistributor(initialDistributor);
  // Stays false until the first attempt to submit, so an untouched form shows no errors.
  const [isChecked, setChecked] = useState(false);
  // The state goes along to the next screen, which can show it before its own read ends. A missing
  // one becomes "Review", never an approval. `replace` takes the sent form out of the way back.
  const write = useWrite(
    sendApplication,
    [APPLICATION_KEY],
    ({ stepName }) => replace('PartnerRegisterSucc', { partnerState: stepName ?? 'Review', routeName }),
    { name: `apply ${account}` },
  );
  const { isBusy } = write;
  const leave = backTo(route, routeName);
  // Compares codes, not objects: the same choice read again gives the same text, such as "FR,N1,",
  // and is no change.
  const hasChosen = codesOf(distributor) !== codesOf(initialDistributor);
  // While the application is being sent, the user isn't asked about lost changes.
  const onBack = useWayBack(route, (form !== initialForm || hasChosen) && !isBusy, leave);
  useHeader({ title: t('Partner.registerTitle'), onBack: onBack ?? leave });
  // Worked out in each render, so an error disappears as soon as its field is put right.
  const allFaults = faultsOf(form, distributor, !!before);
  const faults: Partial<typeof allFaults> = isChecked ? allFaults : {};
  const submit = () => {
    setChecked(true);
    // Looks at `allFaults`, because `setChecked` takes effect in the next render: at the first
    // press `faults` is still empty and would let an incomplete form through.
    if (Object.values(allFaults).some(Boolean)) return toast.showCenterTips(t('Partner.incomplete'));
    // The picture travels beside the record, so that `sendApplication` can treat it separately.
    write.run({ account, record: toRecord(form, distributor, before), picture: form.picture });
  };
  // The button is shut while distributors or sales people are being read, as the choice isn't
  // settled yet. The picture is set with an updater function, unlike the other fields: it may be
  // reported by an older render, and spreading that render's `form` would undo what was typed
  // since.
  return (
    <Screen
      foot={
        <Button type="primary" loading={isBusy} disabled={distributor.isBusy} onPress={submit}>
          {t('Partner.apply')}
        </Button>
      }
    >
      <Notice
        tone={before ? 'warning' : 'primary'}
        text={t(before ? 'Partner.reRegisterTip' : 'Partner.applicationTip')}
      />
      <ApplicantCard
        person={form.person}
        onChange={(person) => setForm({ ...form, person })}
        faults={faults}
        hasEmail={!!before}
        disabled={isBusy}
      />
      <DistributorCard distributor={distributor} faults={faults} disabled={isBusy} />
      <FocusRows focus={form.focus} onChange={(focus) => setForm({ ...form, focus })} disabled={isBusy} />
      {faults.focus ? <Notice tone="danger" text={faults.focus} /> : null}
      <Card>
        <PictureField
          label={t('Partner.document')}
          help={t('Partner.documentNote')}
          error={faults.picture}
          initial={form.picture}
          onChange={(picture) => setForm((current) => ({ ...current, picture }))}
        />
      </Card>
      <LoadingModal visible={isBusy} txt={t('common.pleaseWait2')} />
    </Screen>
  );
}
