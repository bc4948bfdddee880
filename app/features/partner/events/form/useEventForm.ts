import { useState } from 'react';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { changesOf, type EventForm, type Faults, faultsOf, formOf, type Rules } from './eventForm';

/**
 * Holds what the user fills in for an event, such as a workshop. `ifValid` calls the function that saves it, or says
 * what is wrong; from then on the fields show their errors.
 */
export const useEventForm = (makeFirstForm: () => EventForm, rules: Rules) => {
  const [firstForm] = useState(makeFirstForm);
  const [form, setForm] = useState(firstForm);
  const savedForm = rules.before ? formOf(rules.before, rules.isKit) : firstForm;
  const isChanged = Object.keys(changesOf(form, savedForm)).length > 0;
  /** The user has tried to save a form with errors, so that they are shown. */
  const [isChecked, setChecked] = useState(false);
  const faults = faultsOf(form, rules);
  const ifValid = (save: () => void) => {
    const [fault] = Object.values(faults);
    if (!fault) return save();
    setChecked(true);
    // The faulty field may be out of sight.
    toast.showCenterTips(I18n.t(fault));
  };
  const onChange = (changes: Partial<EventForm>) => setForm((currentForm) => ({ ...currentForm, ...changes }));
  const shownFaults: Faults = isChecked ? faults : {};
  return { form, setForm, isChanged, fields: { form, onChange, faults: shownFaults }, ifValid };
};
