import { useRef, useState } from 'react';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { refetchToEnd, useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NvrRecord } from '#/services/cloud/cameras';
import { cameraKey } from './cameras';
import { addRecorder, changeRecorder, type RecorderDraft, type RecorderFields, readRecorders } from './recorders';

type Changes = Partial<RecorderFields>;

/** A recorder on the screen. `changes`: what the user has changed. */
export type RecorderEntry = { key: string; saved?: NvrRecord; changes: Changes; fields: RecorderFields };

const fieldsOf = (recorder: Partial<NvrRecord>, changes: Changes): RecorderFields => {
  const { nvrName = '', nvrIp = '', nvrUser = '', nvrManufacturer } = recorder;
  return { nvrName, nvrIp, nvrUser, nvrManufacturer, ...changes };
};

/** Returns whether the user would lose something that he has typed. */
export const isTyped = ({ changes }: { changes: Changes }) => Object.values(changes).some(Boolean);

let last = 0;

/** The cloud's recorders with the user's changes, and the recorders that he adds. */
export const useRecorderForms = (network: NetworkRecord) => {
  const key = [...cameraKey(network), 'recorders'];
  const query = useRead(key, async () => ({ recorders: await readRecorders(network) }));
  const [edits, setEdits] = useState<Record<string, Changes>>({});
  const sent = useRef<Record<string, RecorderDraft>>({}).current;
  const draftOf = (key: string) => {
    sent[key] ??= {};
    return sent[key];
  };
  const recorders = query.data?.recorders ?? [];
  const saved = recorders.map((recorder): RecorderEntry => {
    const key = `${recorder.id}`;
    const changes = edits[key] ?? {};
    return { key, saved: recorder, changes, fields: fieldsOf(recorder, changes) };
  });
  const added = Object.keys(edits)
    .filter((key) => key.startsWith('new'))
    .map((key): RecorderEntry => ({ key, changes: edits[key] ?? {}, fields: fieldsOf({}, edits[key] ?? {}) }));
  const drafts = [...saved, ...added];

  const forget = (keys: string[]) =>
    setEdits((current) => Object.fromEntries(Object.entries(current).filter(([key]) => !keys.includes(key))));

  /** Returns the recorders as the cloud has them then. After a failure, the next call skips what was saved. */
  const save = async (): Promise<NvrRecord[]> => {
    const done: string[] = [];
    let failure: Error | undefined;
    for (const [index, { key, saved: knownRecorder, changes, fields }] of drafts.entries()) {
      if (knownRecorder && !Object.keys(changes).length) continue;
      try {
        await (knownRecorder
          ? changeRecorder(network, knownRecorder.id, changes)
          : addRecorder(network, fields, draftOf(key)));
        done.push(key);
      } catch (error) {
        const text = knownRecorder ? 'NetInfoDetail.failedToUpdateNVRConfig' : 'NetInfoDetail.failedToAddNVRConfig';
        failure = new Error(sentences(I18n.t(text, { NVRNumEn: index + 1 }), reasonOf(error)));
        break;
      }
    }
    const { data, error } = await refetchToEnd(key, query.refetch);
    if (!error) forget(done);
    if (failure ?? error) throw failure ?? error;
    return data?.recorders ?? [];
  };

  return {
    query,
    drafts,
    save,
    forget,
    change: (key: string, changes: Changes) =>
      setEdits((current) => ({ ...current, [key]: { ...current[key], ...changes } })),
    add: () => setEdits((current) => ({ ...current, [`new${++last}`]: { nvrPwd: '' } })),
  };
};
