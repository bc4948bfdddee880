import type { UploadPicture } from '#/components/media/ImageUploader';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall, UPLOAD_TIMEOUT_MS } from '#/services/cloud/cloudCall';
import { getPartnerStatus } from '../../accounts/partnerCalls';
import { failsWith } from '../../failsWith';
import type { FocusFields } from '../focus';
import { pictureData } from '../pictureData';

/** An application for the partner programme, as the partner service stores it. */
export type PartnerApplication = FocusFields & {
  /** "Application": returned to the applicant; "End": approved; otherwise under review. */
  stepName?: string;
  documentId?: string;
  countryCode?: string;
  countryName?: string;
  /** The distributor. */
  vadCode?: string;
  /** The mail address of the sales person there. */
  vadSale?: string;
  /** The form of address. */
  salution?: number;
  firstName?: string;
  lastName?: string;
  companyName?: string;
  mobileNumber?: string;
  linkManEmail?: string;
  /** The address of the document's picture. */
  url?: string;
};

export const APPLICATION_KEY = 'partner application';

/** Returns whether an application is under review or approved. */
export const isSubmitted = ({ stepName }: PartnerApplication): boolean => !!stepName && stepName !== 'Application';

/** The user's application; empty when there is none. */
export const readApplication = async (account: string): Promise<PartnerApplication> => {
  const { data } = await ensureSuccess(getPartnerStatus<PartnerApplication | []>(account));
  return Array.isArray(data) ? {} : (data ?? {});
};

type SentApplication = PartnerApplication & { operatorEmail: string; imageName?: string; imageContent?: string };

/** Sends an application for the partner programme. It contains a picture, so it may take long and isn't logged. */
const registerPartner = cloudCall(
  (data: SentApplication): CloudRequest => ({
    via: 'partner',
    method: 'POST',
    route: Urls.partnerIntlPath.registerPartner,
    data,
    timeout: 8000,
    wait: UPLOAD_TIMEOUT_MS,
    quiet: true,
  }),
);

/** Ignores the id and the picture's address, which the service assigns. */
const isSame = (current: PartnerApplication, { documentId, url, ...sentFields }: PartnerApplication) =>
  Object.entries(sentFields).every(
    ([name, value]) => `${current[name as keyof PartnerApplication] ?? ''}` === `${value ?? ''}`,
  );

type NewApplication = { account: string; record: PartnerApplication; picture: UploadPicture | undefined };

/** Sends an application, and returns it as it is then. The picture is sent only if it is new. */
export const sendApplication = async ({ account, record, picture }: NewApplication): Promise<PartnerApplication> => {
  const isNew = picture && picture.uri !== record.url;
  const image: Partial<SentApplication> = isNew
    ? { imageName: picture.name, imageContent: await pictureData(picture) }
    : {};
  const isReceived = async () => {
    const current = await readApplication(account);
    return isSubmitted(current) && isSame(current, record);
  };
  await failsWith(
    'Partner.submitFailed',
    makeChange(() => ensureSuccess(registerPartner({ ...record, operatorEmail: account, ...image })), isReceived),
  );
  return readApplication(account).catch(() => ({}));
};
