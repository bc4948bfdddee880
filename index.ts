import '#/platform/buffer';
import '#/platform/random';
import '#/start/main';
import { registerRootComponent } from 'expo';
import { Platform } from 'react-native';
import { missingSettings } from '#/core/settings';
import { prepare, Root } from '#/start/Root';
import { bringSharedCode } from '#/start/sharedCode';

bringSharedCode();
const draw = () => registerRootComponent(Root);
// A page says by itself that something comes, so nothing is drawn there before the first screen.
if (Platform.OS === 'web' && !missingSettings().length) void prepare().finally(draw);
else draw();
