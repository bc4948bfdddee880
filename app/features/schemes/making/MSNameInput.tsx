import { useRef, useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { currentNav, innermostRoute, navigate, navigateByName, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { validateName } from '#/model/validateName';
import { offerCall } from './hotline';
import { MakingSheet } from './MakingSheet';
import { makeScheme, type QuoteOutcome } from './makeScheme';
import { begunAt, dropDraft, keepDraft } from './quoteDraft';
import { StepFrame } from './StepFrame';
import { schemeEdition } from './schemeEdition';
import { demandLogin, type SchemeWish } from './schemeService';
import { track } from './track';
import { schemesKey } from './useSavedSchemes';

const words = (key: string, params?: object) => I18n.t(`makeSchemes.${key}`, params);

/** If the outcome is unknown or the login has expired, the user reads that error. Other errors count as `lost`. */
const lostUnlessUnknown = (error: Error) => {
  if (error instanceof Unanswered) throw error;
  demandLogin();
  return { kind: 'lost' as const };
};

/** Shows the finished quote, or why there is none. If the user is changing another quote, asks him before that closes. */
const showOutcome = (outcome: QuoteOutcome | { kind: 'lost' }) => {
  // From a new quote, "Back" leads to the list; but if the user has left this step, to what he was doing.
  const isHere = innermostRoute(currentNav())?.routeName === 'MSNameInput';
  const key = isHere ? 'MSNameInput' : undefined;
  if (outcome.kind === 'made') navigateByName('MSResult', { result: outcome.result, key });
  else if (outcome.kind === 'refused') tell('common.notice', words('makeSchemesFailTip1'));
  else if (outcome.kind === 'nothing') offerCall(words('makeSchemesFailTip2'));
  else navigate('FaildPage');
};

const trackMaking = (projectName: string, wish: SchemeWish) => {
  const { scene, grade } = 'grade' in wish ? wish : { scene: wish.scheme.sceneType, grade: 'calculatorV4' };
  track(eventRecords.evMakeNewScheme, { projectName, scene, grade });
};

/**
 * The last step of making a quote: asks for its name and, in some editions, whether it shows prices. Then has the cloud
 * make it from `wish`: the user's answers, or the chosen grade of a ready-made quote.
 */
export default function MSNameInput({ route }: ScreenProps<'MSNameInput'>) {
  const wish = route.params;
  const scheme = 'scheme' in wish ? wish.scheme : undefined;
  /** The object that keeps the name. */
  const answers = 'scheme' in wish ? wish.scheme.answers : wish;
  const [name, setName] = useState(answers.name ?? '');
  /** The user has tried to go on, so that a missing name is an error, too. */
  const [isChecked, setChecked] = useState(false);
  /** The user has gone back to his answers while the cloud makes the quote. */
  const [isHidden, setHidden] = useState(false);
  const projectName = name.trim();
  const { longestName, checksName, showsPrices } = schemeEdition();
  const refusal = checksName || !projectName ? validateName(projectName, 'scheme').message : '';

  const changeName = (text: string) => {
    if (text.length > longestName) return;
    setName(text);
    answers.name = text;
    void keepDraft(wish, 'MSNameInput');
  };
  const progress = useRef({}).current;
  const making = useWrite(
    async (isShowPrice: boolean) => {
      trackMaking(projectName, wish);
      const outcome = await makeScheme(progress, projectName, isShowPrice, wish).catch(lostUnlessUnknown);
      if (outcome.kind === 'made') await dropDraft(wish);
      // The user may have left this step to look at his answers.
      showOutcome(outcome);
    },
    schemesKey(),
    undefined,
    { name: `make quote ${begunAt(wish)}` },
  );

  const onNext = () => {
    setHidden(false);
    setChecked(true);
    if (refusal) return;
    if (!showsPrices) return making.run(true);
    ask({
      title: I18n.t('common.notice'),
      message: words('isHidePrice'),
      buttons: [
        { text: I18n.t('common.hidden'), onPress: () => making.run(false) },
        { text: I18n.t('common.noHidden'), onPress: () => making.run(true) },
      ],
      closeOnBackdrop: true,
    });
  };
  return (
    <StepFrame
      scheme={scheme}
      step="MSNameInput"
      place={'scene' in wish ? wish.scene : undefined}
      question={words('giveName')}
      button={words('buildScheme')}
      isBusy={making.isBusy}
      onNext={onNext}
    >
      <Card>
        <Field
          label={I18n.t('common.name')}
          help={checksName ? words('within12Words') : I18n.t('MakeSchemesIntl.editSchemeNameHint')}
          // Shown while typing, too, since typing on can't correct it.
          error={refusal && (isChecked || name) ? refusal : undefined}
        >
          <Input value={name} onChangeText={changeName} autoFocus clear onSubmitEditing={onNext} />
        </Field>
      </Card>
      <MakingSheet isOpen={making.isBusy && !isHidden} onHide={() => setHidden(true)} />
    </StepFrame>
  );
}
