/** The readable record of an event: titled sections of rows, built anew whenever somebody looks or sends. */
import {present} from '@/core/present';
import {getState} from '@/core/runtime';
import {deviceZone} from '@/core/time';

import {CareScenarioIds, DATETIME_FORMATS, DocumentTexts, FeatureNames} from '../constants';
import {eventAt} from '../outcomes';
import type {Scenario} from '../types';
import {getDateWithTimeZone} from '../utils';
import {buildCodeBlueDocument} from './codeBlueLayout';
import {buildPathwayDocument} from './pathwayLayout';
import type {DocumentSection} from './types';

export {calcStartTime} from './pulseless';
export {EventDocumentSelectors, type DocSections} from './liveDocument';
export {documentQuestion} from './question';
export type {DeletedEntryMark, DocumentEntry, DocumentSection, EntryComment} from './types';

/**
 * Choices of the caller; each falls back on the running app, the clock for one and the store for
 * the other.
 */
interface DocumentOptions {
  now?: Date;
  /** What the account may do; the signed-in user's features unless given. */
  features?: readonly string[];
}

/** With the times as they are stored. */
export const sectionsOf = (
  scenario: Scenario,
  {now = present(), features}: DocumentOptions = {},
): DocumentSection[] =>
  (scenario.typeId === CareScenarioIds.CODEBLUEID
    ? buildCodeBlueDocument({...scenario, now}, showsSummaries(features))
    : buildPathwayDocument(eventAt(scenario, now))
  ).filter(({data}) => data.length > 0);

/**
 * Works on the rows of `sectionsOf` and puts their times into the zone of this device. Use
 * `sectionsOf` where stored times are needed, since the times given here are meant for reading.
 */
export function transform(scenario: Scenario, options?: DocumentOptions): DocumentSection[] {
  const zone = deviceZone();
  return sectionsOf(scenario, options).map((section) => {
    // The earlier section has its own format; the others hand over the scenario's type in the same
    // argument.
    const format = section.key === DocumentTexts.EARLIER_TEXT ? DATETIME_FORMATS.MDY_HHMM_Z : scenario.typeId;
    const data = section.data.map((row) =>
      row.time ? {...row, time: getDateWithTimeZone(row.time, format, zone)} : row,
    );
    // Section and timed rows are copies, so the stored times stay as they were. A row without a
    // time passes unchanged.
    return {...section, data};
  });
}

/**
 * The default is read from the store on each call, and only when `features` is undefined. An empty
 * list counts as given and yields false.
 */
const showsSummaries = (features: readonly string[] = getState().user.FeatureAccess): boolean =>
  features.includes(FeatureNames.FEATURE_NON_EMR_INTEGRATED_CUSTOMER);

export const ScenarioDocumentTransform = {transform};
