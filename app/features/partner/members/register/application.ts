import type { UploadPicture } from '#/components/media/ImageUploader';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall, UPLOAD } from '#/services/cloud/cloudCall';
import { getPartnerStatus } from '../../accounts/partnerCalls';
import { failsWith } from '../../failsWith';
import type { FocusFields } from '../focus';
import { pictureData } from '../pictureData';

/** What somebody has applied with, as the partner service keeps it. */
export type PartnerApplication = FocusFields & {
  /** "Application": sent back to the applicant; "End": approved; otherwise somebody looks at it. */
  stepName?: string;
  documentId?: string;
  countryCode?: string;
  countryName?: string;
  /** The distributor, and the mail address of the sales person there. */
  vadCode?: string;
  vadSale?: string;
  /** The form of address. */
  salution?: number;
  firstName?: string;
  lastName?: string;
  companyName?: string;
  mobileNumber?: string;
  linkManEmail?: string;
  /** Where the picture of the document lies. */
  url?: string;
};

export const APPLICATION_KEY = 'partner application';

/** Whether there is nothing for the applicant to do. */
export const isOnItsWay = ({ stepName }: PartnerApplication): boolean => !!stepName && stepName !== 'Application';

/** The user's application; empty when there is none. */
export const readApplication = async (account: string): Promise<PartnerApplication> => {
  const { data } = await ensureSuccess(getPartnerStatus<PartnerApplication | []>(account));
  return Array.isArray(data) ? {} : (data ?? {});
};

/** The picture takes its time, and has no place in a log. */
const registerPartner = cloudCall(
  (data: object): CloudRequest => ({
    via: 'partner',
    method: 'POST',
    route: Urls.partnerIntlPath.registerPartner,
    data,
    timeout: 8000,
    wait: UPLOAD,
    quiet: true,
  }),
);

/** The service gives the document and its picture names of its own. */
const isSame = (now: PartnerApplication, { documentId, url, ...sent }: PartnerApplication) =>
  Object.entries(sent).every(([name, value]) => `${now[name as keyof PartnerApplication] ?? ''}` === `${value ?? ''}`);

type Sent = { account: string; record: PartnerApplication; picture: UploadPicture | undefined };

/** Sends an application, and gives how it stands then. A picture that is there already isn't sent again. */
export const apply = async ({ account, record, picture }: Sent): Promise<PartnerApplication> => {
  const isNew = picture && picture.uri !== record.url;
  const image = isNew ? { imageName: picture.name, imageContent: await pictureData(picture) } : {};
  const isThere = async () => {
    const now = await readApplication(account);
    return isOnItsWay(now) && isSame(now, record);
  };
  await failsWith(
    'Partner.submitFailed',
    makeChange(() => ensureSuccess(registerPartner({ ...record, operatorEmail: account, ...image })), isThere),
  );
  return readApplication(account).catch(() => ({}));
};
