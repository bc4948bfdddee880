import { useSelector } from 'react-redux';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { FeedbackLine } from '../shared/FeedbackLine';
import { HomeTools } from '../shared/HomeTools';
import { TabTitle } from '../shared/TabTitle';
import { useHomeNetwork } from '../shared/useHomeNetwork';
import { Banners } from './Banners';
import { FindHome } from './FindHome';
import { helpItems, onHelpToolPress } from './help';
import { useServiceTools } from './useServiceTools';

/** The tab with help, and with tools that look after the home. */
export default function Services() {
  const t = I18n.t;
  const isSignedIn = useSelector(({ app }: StoreState) => !!app.nimboAuth);
  const network = useHomeNetwork();
  return (
    <Screen top={<TabTitle title={t('homeTab.service')} />}>
      {isSignedIn && !network ? <FindHome /> : null}
      <Banners />
      <Rows>
        {helpItems.map((item) => (
          <Row
            key={item.key}
            icon={item.icon}
            iconColor={item.color}
            title={t(`homeService.${item.key}`)}
            note={t(`homeService.${item.key}Tips`)}
            onPress={() => onHelpToolPress(item)}
          />
        ))}
      </Rows>
      <Card title={t('homeService.tools')}>
        <HomeTools tools={useServiceTools(network)} />
      </Card>
      <FeedbackLine text={t('homeService.feedbackTips')} source="服务" />
    </Screen>
  );
}
