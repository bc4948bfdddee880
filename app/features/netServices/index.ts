export { getScanSource, updateSource, uploadQrImg } from '#/services/cloud/qrMaterials';
export { QrCodeManage } from './posters/QrCodeManage';
export * as cloudPrinterApi from './printers/cloudPrinterApi';
export { PrinteManage } from './printers/PrinteManage';
export { readPrinters, removePrinter } from './printers/printers';
export { printersKey } from './printers/usePrinters';
