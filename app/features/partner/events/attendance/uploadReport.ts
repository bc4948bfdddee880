import type { UploadPicture } from '#/components/media/ImageUploader';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { files } from '#/platform/files';
import { uploadAttendance } from '../eventCalls';

type AttendanceReport = { workshopCode: string; location: string; score: number; pictures: UploadPicture[] };

/** Sends the user's report on an event. It may be sent twice: a later one replaces an earlier one. */
export const uploadReport = async ({ workshopCode, location, score, pictures }: AttendanceReport): Promise<void> => {
  const form = new FormData();
  form.append('workshopCode', workshopCode);
  form.append('location', location.trim());
  form.append('score', `${score}`);
  for (const { uri, name, mime } of pictures) form.append('pictures', await files.uploadSource(uri, name, mime), name);
  await retryUntilAnswered(() => ensureSuccess(uploadAttendance(form)));
};
