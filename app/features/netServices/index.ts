export { QrCodeManage } from './posters/QrCodeManage';
export { getScanSource, updateSource, uploadQrImg } from './posters/qrMaterials';
export * as cloudPrinterApi from './printers/cloudPrinterApi';
export { PrinteManage } from './printers/PrinteManage';
export { readPrinters, removePrinter } from './printers/printers';
export { printersKey } from './printers/usePrinters';
