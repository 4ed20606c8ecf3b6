import {begin} from '@/platform/begin';
import {enlargeStyles} from '@/platform/tablet';
import {register} from '@/shell/register';

begin(() => {
  enlargeStyles(); // each screen is read when it is first used
  register();
});
