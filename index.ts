/*
 * Passes begin a callback, so register runs when begin calls it.
 */
import {begin} from '@/platform/begin';
import {register} from '@/shell/register';

begin(() => register());
