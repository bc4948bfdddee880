import { useEffect, useState } from 'react';
import { ActivityIndicator } from '../kit/ActivityIndicator';
import { Skeleton } from '../screen/Skeleton';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/** Shows spinners and the grey bars that stand in for a page while it loads. The text changes after two seconds. */
export default function ActivityIndicatorDemo() {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), 2000);
    return () => clearTimeout(timer);
  }, []);
  return (
    <DemoScreen title={words('Activity indicator', '活动指示器')}>
      <Sample>
        <ActivityIndicator
          animating
          text={isLate ? words('Please wait a little longer', '请再稍等片刻') : words('Loading', '加载中')}
        />
        <ActivityIndicator size="large" />
      </Sample>
      <Skeleton />
      <Skeleton kind="block" />
    </DemoScreen>
  );
}
