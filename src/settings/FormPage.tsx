import {useEffect, useRef, type ReactNode} from 'react';
import type {ScrollView} from 'react-native';

import {SettingsPage} from '@/ui/SettingsPage';
import {ScreenTitle} from '@/ui/titles';

import type {PageStack} from './menu';
import {StatusLine, type Status} from './StatusLine';

interface FormPageProps {
  title: string;
  status?: Status;
  pageStack?: PageStack;
  children: ReactNode;
}

/** A form of the settings. What became of it stands under the title, and comes into sight on a small phone. */
export function FormPage({title, status, pageStack, children}: FormPageProps) {
  const page = useRef<ScrollView>(null);
  useEffect(() => {
    if (status) page.current?.scrollTo({y: 0});
  }, [status]);
  return (
    <SettingsPage pageStack={pageStack} scrollRef={page}>
      <ScreenTitle titleText={title} />
      <StatusLine status={status} />
      {children}
    </SettingsPage>
  );
}
