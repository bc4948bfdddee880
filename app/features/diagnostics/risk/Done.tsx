import { Iconfont } from '#/components/icon/Iconfont';
import { Colors } from '#/core/constants/Colors';

export const Done = () => <Iconfont name="chenggong" size={40} color={Colors.success5} />;
