/*
 * Draws a two-way choice out of check boxes: one form's name is held in state, and each box
 * compares its own name with it, so ticking one clears the other.
 */
import {useState} from 'react';

import {CheckBoxQuestion} from '@/questiontypes/pathways/CheckBoxQuestion';
import {SettingsPage} from '@/ui/SettingsPage';
import {ScreenTitle} from '@/ui/titles';

import type {PageStack} from '../menu';

const FORMS = [
  {id: 1, name: 'plain', type: 'checkBox', text: 'Share Plain Text Emails'},
  {id: 2, name: 'html', type: 'checkBox', text: 'Share HTML Emails'},
];

/** One of the two forms; the choice ends with the visit. */
export function EmailSettings({pageStack}: {pageStack?: PageStack}) {
  // Starts on the plain form. Tapping the other one stores 'html', which gives that box the answer
  // {id: 2, type: 'checkBox'} and the plain box null.
  const [chosen, setChosen] = useState('plain');
  return (
    <SettingsPage pageStack={pageStack}>
      <ScreenTitle titleText="Email Settings" />
      {FORMS.map((form) => (
        <CheckBoxQuestion
          key={form.name}
          question={form}
          answer={form.name === chosen ? {id: form.id, type: form.type} : null}
          onButtonPress={() => setChosen(form.name)}
        />
      ))}
    </SettingsPage>
  );
}
