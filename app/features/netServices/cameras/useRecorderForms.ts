import { useRef, useState } from 'react';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NvrRecord } from '#/services/cloud/cameras';
import { cameraKey } from './cameras';
import { type AddProgress, addRecorder, changeRecorder, type RecorderFields, readRecorders } from './recorders';

type Changes = Partial<RecorderFields>;

/**
 * A recorder's form. `saved`: the recorder in the cloud, or undefined for a new one. `changes`: what the user has
 * changed.
 */
export type FilledForm = { key: string; saved?: NvrRecord; changes: Changes; fields: RecorderFields };

const fieldsOf = (recorder: Partial<NvrRecord>, changes: Changes): RecorderFields => {
  const { nvrName = '', nvrIp = '', nvrUser = '', nvrManufacturer } = recorder;
  return { nvrName, nvrIp, nvrUser, nvrManufacturer, ...changes };
};

/** Returns whether the user would lose something that he has typed. */
export const isTyped = ({ changes }: { changes: Changes }) => Object.values(changes).some(Boolean);

let lastNewNumber = 0;

/**
 * Returns a form for each video recorder that the cloud has for a network, and for each that the user adds, with
 * functions to change, add, drop and save them.
 */
export const useRecorderForms = (network: NetworkRecord) => {
  const queryKey = [...cameraKey(network), 'recorders'];
  const query = useRead(queryKey, async () => ({ recorders: await readRecorders(network) }));
  const [edits, setEdits] = useState<Record<string, Changes>>({});
  const progressByForm = useRef<Record<string, AddProgress>>({}).current;
  const progressOf = (key: string) => {
    progressByForm[key] ??= {};
    return progressByForm[key];
  };
  const recorders = query.data?.recorders ?? [];
  const savedForms = recorders.map((recorder): FilledForm => {
    const key = `${recorder.id}`;
    const changes = edits[key] ?? {};
    return { key, saved: recorder, changes, fields: fieldsOf(recorder, changes) };
  });
  const addedForms = Object.keys(edits)
    .filter((key) => key.startsWith('new'))
    .map((key): FilledForm => ({ key, changes: edits[key] ?? {}, fields: fieldsOf({}, edits[key] ?? {}) }));
  const forms = [...savedForms, ...addedForms];

  const forget = (keys: string[]) =>
    setEdits((current) => Object.fromEntries(Object.entries(current).filter(([key]) => !keys.includes(key))));

  /**
   * Saves the forms that the user has changed, and returns all recorders as the cloud has them then. Stops at the
   * first failure and throws; the next call skips what was saved.
   */
  const save = async (): Promise<NvrRecord[]> => {
    const savedKeys: string[] = [];
    let failure: Error | undefined;
    for (const [index, { key, saved: savedRecorder, changes, fields }] of forms.entries()) {
      if (savedRecorder && !Object.keys(changes).length) continue;
      try {
        await (savedRecorder
          ? changeRecorder(network, savedRecorder.id, changes)
          : addRecorder(network, fields, progressOf(key)));
        savedKeys.push(key);
      } catch (error) {
        const text = savedRecorder ? 'NetInfoDetail.failedToUpdateNVRConfig' : 'NetInfoDetail.failedToAddNVRConfig';
        failure =
          error instanceof Unanswered
            ? error
            : new Error(sentences(I18n.t(text, { NVRNumEn: index + 1 }), reasonOf(error)));
        break;
      }
    }
    const { data, error } = await query.refetch();
    // If the recorders couldn't be read again, the forms still need the user's changes to show what was saved.
    if (!error) forget(savedKeys);
    if (failure ?? error) throw failure ?? error;
    return data?.recorders ?? [];
  };

  return {
    query,
    forms,
    save,
    forget,
    change: (key: string, changes: Changes) =>
      setEdits((current) => ({ ...current, [key]: { ...current[key], ...changes } })),
    add: () => setEdits((current) => ({ ...current, [`new${++lastNewNumber}`]: { nvrPwd: '' } })),
  };
};
