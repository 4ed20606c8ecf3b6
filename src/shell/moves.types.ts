/** This file never runs: the compiler is the test. It fails if one of the wrong moves below is allowed. */
import {navigate} from '@/core/runtime';

export function rightMoves(lastPage: () => void): void {
  navigate('NewLogin');
  navigate('NewLogin', {email: 'ann@hospital.example', lastPage: 'EventsMain'});
  navigate('NewForgotPassword', {lastPage: 'NewLogin'});
  navigate('NewForgotPassword', {lastPage: () => navigate('NewLogin', {withPassword: true})});
  navigate('NewLoginQuickLaunchCB', {lastPage, goToPage: 'TeamUser'});
  navigate(lastPage);
}

export function wrongMoves(): void {
  // @ts-expect-error no such screen
  navigate('NewLogon');
  // @ts-expect-error without the way back that the screen needs
  navigate('NewForgotPassword');
  // @ts-expect-error with only one of the two
  navigate('NewLoginQuickLaunchCB', {lastPage: 'EventsMain'});
  // @ts-expect-error of another type
  navigate('NewLogin', {email: 7});
  // @ts-expect-error an input that the screen doesn't have
  navigate('NewLogin', {mail: 'ann@hospital.example'});
  // @ts-expect-error a screen that takes none
  navigate('Eula', {accepted: true});
  // @ts-expect-error nobody can return to a screen by its key when it needs more than that
  navigate('NewForgotPassword', {lastPage: 'ImportantMessageView'});
}
