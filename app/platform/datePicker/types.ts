/** Nothing is drawn unless `visible`; then the phone's own picker lies over the screen. */
export type DatePickerProps = {
  visible: boolean;
  mode: 'date' | 'time' | 'datetime';
  value: Date;
  minimumDate?: Date;
  maximumDate?: Date;
  title?: string;
  confirmText: string;
  cancelText: string;
  onConfirm: (date: Date) => void;
  onCancel: () => void;
};
