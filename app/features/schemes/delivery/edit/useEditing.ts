import { useEffect, useRef } from 'react';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';

/** What the parts of the editor share. */
export type Editing = {
  network: NetworkRecord;
  /** Something of the report is stored by now: the one that was made before no longer shows it. */
  noteChange: () => void;
};

/** Once the editor is left, `cb` has the report made anew, if there is a reason. */
export const useEditing = (network: NetworkRecord, cb?: () => void): Editing => {
  const state = useRef({ isChanged: false, isLeft: false, cb });
  state.current.cb = cb;
  useEffect(() => {
    const now = state.current;
    now.isLeft = false;
    return () => {
      now.isLeft = true;
      if (now.isChanged) now.cb?.();
    };
  }, []);
  const noteChange = () => {
    state.current.isChanged = true;
    // A write that ends late.
    if (state.current.isLeft) state.current.cb?.();
  };
  return { network, noteChange };
};

const parts = {
  title: ['form', 'title'],
  pdf: ['form', 'pdf'],
  team: ['team'],
  devices: ['devices'],
  cameras: ['cameras'],
  makers: ['makers'],
};

export type Part = keyof typeof parts;

export const partKey = ({ lnid }: NetworkRecord, part: Part) => ['deliveryReport', lnid, ...parts[part]];

/** What is stored when the user saves. */
export const formKey = ({ lnid }: NetworkRecord) => ['deliveryReport', lnid, 'form'];

/** Reads a part of the report. */
export const useReportPart = <R extends object>(
  { network }: Editing,
  part: Part,
  read: (ask: <T>(call: (groupId: number) => Promise<CloudResult<T>>) => Promise<CloudResult<T>>) => Promise<R>,
) => useRead(partKey(network, part), () => read((call) => atCloud(network, call)));

/** Notes what becomes of a change. Fails with the text that tells it before the reason. */
export const storePart = async ({ noteChange }: Editing, failure: string, change: Promise<void>): Promise<void> => {
  try {
    await change;
  } catch (error) {
    if (!(error instanceof Unanswered)) throw new Error(`${I18n.t(failure)}\n${(error as Error).message}`);
    // It may be stored.
    noteChange();
    throw error;
  }
  noteChange();
};
