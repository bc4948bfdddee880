import { useEffect, useRef } from 'react';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';

/** Data that the parts of the editor share. */
export type Editing = {
  network: NetworkRecord;
  /** Call it after each stored change: the existing report is outdated then. */
  noteChange: () => void;
};

/**
 * Returns what the parts of the report's editor share: the network, and `noteChange`, which they call after storing
 * something. If something was stored, `cb` is called as soon as the user has left the editor.
 */
export const useEditing = (network: NetworkRecord, cb?: () => void): Editing => {
  const state = useRef({ isChanged: false, isLeft: false, cb });
  state.current.cb = cb;
  useEffect(() => {
    const current = state.current;
    current.isLeft = false;
    return () => {
      current.isLeft = true;
      if (current.isChanged) current.cb?.();
    };
  }, []);
  const noteChange = () => {
    state.current.isChanged = true;
    // The user left the editor before this change was stored.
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

/** The parts that are stored when the user saves. */
export const formKey = ({ lnid }: NetworkRecord) => ['deliveryReport', lnid, 'form'];

/** Reads a part of the report. `read` gets a function that sends a request about the network to the cloud. */
export const useReportPart = <R extends object>(
  { network }: Editing,
  part: Part,
  read: (
    runAtCloud: <T>(request: (groupId: number) => Promise<CloudResult<T>>) => Promise<CloudResult<T>>,
  ) => Promise<R>,
) => useRead(partKey(network, part), () => read((request) => atCloud(network, request)));

/** Waits for a change and calls `noteChange`. Errors begin with the text `failure`. */
export const storePart = async ({ noteChange }: Editing, failure: string, change: Promise<void>): Promise<void> => {
  try {
    await change;
  } catch (error) {
    if (!(error instanceof Unanswered)) throw new Error(`${I18n.t(failure)}\n${(error as Error).message}`);
    // The change may be stored.
    noteChange();
    throw error;
  }
  noteChange();
};
