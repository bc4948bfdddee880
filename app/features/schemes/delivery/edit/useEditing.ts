import { useEffect, useRef } from 'react';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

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

/** Reads a part of the report within the network's tenant. */
export const useReportPart = <R extends object>(
  { network }: Editing,
  part: Part,
  read: (ask: <T>(call: () => Promise<CloudResult<T>>, failure: string) => Promise<CloudResult<T>>) => Promise<R>,
) =>
  useRead(partKey(network, part), () =>
    read(async (call, failure) => {
      const reply = await callInTenant(network, call);
      if (!reply.success) throw Object.assign(new Error(reasonOf(reply) || I18n.t(failure)), reply);
      return reply;
    }),
  );

/**
 * Fails with the text that tells it, and the cloud's own reason. `isDone`: looks whether it was done all the same, for the
 * answer may be lost after the deed.
 */
export const storePart = async (
  { network, noteChange }: Editing,
  failure: string,
  write: () => Promise<CloudResult>,
  isDone = async () => false,
): Promise<void> => {
  const { success, msg } = await callInTenant(network, write);
  if (!success && !(await isDone().catch(() => false)))
    throw new Error([I18n.t(failure), msg].filter(Boolean).join('\n'));
  noteChange();
};
