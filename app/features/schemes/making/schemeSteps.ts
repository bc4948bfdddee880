import { useState } from 'react';
import { navigate, push } from '#/core/navigation';
import { keepDraft, type QuoteDraft } from './quoteDraft';
import { schemeEdition } from './schemeEdition';
import type { SchemeRequest } from './schemeRecords';

/** The steps of a quote, by their screens, with the keys of what each is about. */
export const stepNames = {
  MSPlaceSelectCurrency: 'place',
  MSPlaceSelect: 'rooms',
  MSSwitchSelect: 'cables',
  MSGatewaySelect: 'internet',
  MSNameInput: 'name',
} as const;

export type SchemeStep = keyof typeof stepNames;

/** The way from the first question to the name. */
export const stepsOf = ({ gatewayBandwidth }: SchemeRequest): SchemeStep[] => {
  if (!gatewayBandwidth) return ['MSPlaceSelectCurrency', 'MSNameInput'];
  const gateway: SchemeStep[] = schemeEdition().asksForGateway ? ['MSGatewaySelect'] : [];
  return ['MSPlaceSelect', 'MSSwitchSelect', ...gateway, 'MSNameInput'];
};

/** What this step asked is answered. */
export const goOn = (scheme: SchemeRequest, from: SchemeStep) => {
  const steps = stepsOf(scheme);
  const at = steps.indexOf(from);
  const next = (at >= 0 && steps[at + 1]) || 'MSNameInput';
  void keepDraft({ scheme }, next);
  navigate(next, { scheme });
};

/** Opens the steps of a draft up to the one where it was left, so that each can be gone back to. */
export const takeUp = ({ wish, step }: QuoteDraft) => {
  if (!('scheme' in wish)) return push('MSNameInput', wish);
  const { scheme } = wish;
  const steps = stepsOf(scheme);
  for (const each of steps.slice(0, steps.indexOf(step) + 1)) push(each, { scheme });
};

type Answers = SchemeRequest['answers'];

/** The form of a step. It begins with what was answered before, and each change is kept at once. */
export const useAnswers = <Part extends keyof Answers>(
  scheme: SchemeRequest,
  part: Part,
  step: SchemeStep,
  begin: (scheme: SchemeRequest) => NonNullable<Answers[Part]>,
) => {
  const [form, setForm] = useState<NonNullable<Answers[Part]>>(() => scheme.answers[part] ?? begin(scheme));
  const answer = (next: NonNullable<Answers[Part]>) => {
    scheme.answers[part] = next;
    void keepDraft({ scheme }, step);
    setForm(next);
  };
  return [form, answer] as const;
};
