import { useEffect, useState } from 'react';
import { I18n } from '#/core/text/I18n';
import { bareDialog } from '../theme';
import { LoadingBox } from './LoadingBox';
import { ModalSheet } from './ModalSheet';

type Props = {
  visible?: boolean;
  txt?: string;
  /** Hides itself after `timeOut` seconds even while `visible` stays true. */
  isTimeOutCloseModal?: boolean;
  timeOut?: number;
  /** Seconds that are left. */
  countDown?: number | string;
  backdrop?: boolean;
  backdropPressToClose?: boolean;
  isBlackBg?: boolean;
  coverScreen?: boolean;
};

/**
 * Shows that something is under way, and blocks the page below. With `isTimeOutCloseModal` it disappears after
 * `timeOut` seconds.
 */
export function LoadingModal({
  visible = false,
  txt = I18n.t('Common.loading'),
  isTimeOutCloseModal,
  timeOut = 0,
  countDown,
  backdrop = true,
  backdropPressToClose = false,
  isBlackBg,
  coverScreen,
}: Props) {
  const [expired, setExpired] = useState(false);
  useEffect(() => {
    setExpired(false);
    if (!visible || !isTimeOutCloseModal || !timeOut) return;
    const timer = setTimeout(() => setExpired(true), timeOut * 1000);
    return () => clearTimeout(timer);
  }, [visible, isTimeOutCloseModal, timeOut]);
  const text = countDown === undefined ? txt : `${txt} ${countDown}`;
  return (
    <ModalSheet
      isOpen={visible && !expired}
      coverScreen={coverScreen}
      backdropOpacity={backdrop ? undefined : 0}
      backdropPressToClose={backdropPressToClose}
      backButtonClose={backdropPressToClose}
      label={text}
      style={bareDialog}
    >
      <LoadingBox text={text} dark={isBlackBg} />
    </ModalSheet>
  );
}
