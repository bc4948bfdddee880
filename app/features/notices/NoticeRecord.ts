export type NoticeRecord = {
  warnType: string;
  warnLevel?: 'MAJOR' | 'NORMAL';
  createTime?: number;
  warnTypeDesc?: string;
  warnLog?: string;
  solution?: string;
  pinned?: boolean;
  [field: string]: unknown;
};
