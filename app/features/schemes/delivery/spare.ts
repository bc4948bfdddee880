import { cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

// Unused today.

export const downloadDeliveryPdf = cloudCall((groupId: GroupId, pdfId: string | number) => ({
  method: 'GET',
  route: route`/service/api/delivery/exportPdf?groupId=${groupId}&pdfid=${pdfId}&access_token=`,
  timeout: 8000,
  quiet: true,
}));
