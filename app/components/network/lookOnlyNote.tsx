import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { Notice } from '../screen/Notice';

/** In place of "Save", for those who may only look at the project: why. On site the devices ask for their own password alone. */
export const lookOnlyNote = (network: NetworkRecord, fromNimbo = true) =>
  fromNimbo && mayWrite(network) === false ? (
    <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} />
  ) : undefined;
