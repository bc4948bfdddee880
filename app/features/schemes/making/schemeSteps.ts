import dayjs from 'dayjs';
import { useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { navigate, push } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { begunAt, dropDraft, keepDraft, type QuoteDraft, readDraft } from './quoteDraft';
import { schemeEdition } from './schemeEdition';
import type { SchemeRequest } from './schemeRecords';
import { sceneName } from './schemeScenes';

/** The screens of the steps, with the keys of their names. */
export const stepNames = {
  MSPlaceSelectCurrency: 'place',
  MSPlaceSelect: 'rooms',
  MSSwitchSelect: 'cables',
  MSGatewaySelect: 'internet',
  MSNameInput: 'name',
} as const;

export type SchemeStep = keyof typeof stepNames;

/** Returns the steps of a quote in their order. */
export const stepsOf = ({ gatewayBandwidth }: SchemeRequest): SchemeStep[] => {
  if (!gatewayBandwidth) return ['MSPlaceSelectCurrency', 'MSNameInput'];
  const gateway: SchemeStep[] = schemeEdition().asksForGateway ? ['MSGatewaySelect'] : [];
  return ['MSPlaceSelect', 'MSSwitchSelect', ...gateway, 'MSNameInput'];
};

/** Stores the answers and opens the next step. */
export const openNextStep = (scheme: SchemeRequest, from: SchemeStep) => {
  const steps = stepsOf(scheme);
  const index = steps.indexOf(from);
  const nextStep = (index >= 0 && steps[index + 1]) || 'MSNameInput';
  void keepDraft({ scheme }, nextStep);
  navigate(nextStep, { scheme });
};

/** Opens all steps of a draft up to the current one, so that the user can go back. */
export const continueDraft = ({ wish, step }: QuoteDraft) => {
  if (!('scheme' in wish)) return push('MSNameInput', wish);
  const { scheme } = wish;
  const steps = stepsOf(scheme);
  const openSteps = steps.slice(0, steps.indexOf(step) + 1);
  for (const openStep of openSteps) push(openStep, { scheme });
};

/** Returns the draft's kind of place, and when it was begun. */
export const draftNote = ({ wish }: QuoteDraft): string =>
  I18n.t('makeSchemes.continueNote', {
    scene: sceneName('scheme' in wish ? wish.scheme.sceneType : wish.scene),
    time: dayjs(begunAt(wish)).format('YYYY-MM-DD HH:mm'),
  });

/**
 * Opens the first step. If there are answers for another quote, first asks whether to continue that one: the first new
 * answer would replace them.
 */
export const openFirstStep = async (scheme: SchemeRequest): Promise<void> => {
  const [firstStep = 'MSNameInput'] = stepsOf(scheme);
  const open = () => navigate(firstStep, { scheme });
  const draft = await readDraft();
  if (!draft || !('scheme' in draft.wish)) return open();
  ask({
    title: I18n.t('makeSchemes.continueTitle'),
    message: draftNote(draft),
    buttons: [
      { text: I18n.t('makeSchemes.discard'), onPress: () => void dropDraft(draft.wish).then(open) },
      { text: I18n.t('makeSchemes.continue'), onPress: () => continueDraft(draft) },
    ],
    closeOnBackdrop: true,
  });
};

type Answers = SchemeRequest['answers'];

/**
 * Returns the form of a step and a function that changes it. It begins with earlier answers, and stores each change at
 * once.
 */
export const useAnswers = <Part extends keyof Answers>(
  scheme: SchemeRequest,
  part: Part,
  step: SchemeStep,
  initialFormOf: (scheme: SchemeRequest) => NonNullable<Answers[Part]>,
) => {
  const [form, setForm] = useState<NonNullable<Answers[Part]>>(() => scheme.answers[part] ?? initialFormOf(scheme));
  const changeForm = (newForm: NonNullable<Answers[Part]>) => {
    scheme.answers[part] = newForm;
    void keepDraft({ scheme }, step);
    setForm(newForm);
  };
  return [form, changeForm] as const;
};
