import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { Notice } from '../screen/Notice';

/** Replaces "Save" for users who may only read the project. On site, only the devices' password counts. */
export const lookOnlyNote = (network: NetworkRecord, fromNimbo = true) =>
  fromNimbo && mayWrite(network) === false ? (
    <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} />
  ) : undefined;
