export * as cloudPrinterApi from './printers/cloudPrinterApi';
export { PrinteManage } from './printers/PrinteManage';
