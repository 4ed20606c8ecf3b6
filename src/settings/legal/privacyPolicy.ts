/** The privacy policy, block by block as it is shown. */
import {envVars} from '@/core/config';

import type {LegalBlock} from './terms';

/**
 * Read once, when the module loads, and above `PARTS` because the texts there are put together at
 * that same moment. It stands alone as the first paragraph and is woven into several others. Names
 * written out in a heading or a sentence don't follow this setting and have to be changed by hand.
 */
const company = envVars.COMPANY_NAME;

/** Headings, each with what stands directly under it. */
const PARTS: readonly (readonly [heading: string, ...paragraphs: string[]])[] = [
  ['Data Controller and Owner', company, `Owner contact e-mail: ${envVars.PRIVACY_CONTACT}`],
  [
    'Types of Data Collected',
    `The application collects the details of your account: your name, e-mail address, profession and hospital. You give them when you register, or your hospital gives them for you. Your password is stored on the server in a form from which it can't be read back.`,
    `During an event it records what the team enters: answers, times, medications, notes and photos, together with the name of whoever entered them. This can include the patient's initials, room and medical details. Where your hospital has linked its medical record to the application, the patient's name, values and laboratory results can be read from there.`,
    `It also collects technical data: the version of the application, the address at which push messages reach your device, and the screens that you open. It does not collect where you are, and it reads neither your contacts nor your calendar.`,
    `A fingerprint or face check is carried out by your device alone. The application learns only whether it succeeded. The camera is used only while you take a photo, and the photo goes to the event for which you took it.`,
    `Without the details of your account you can't take part in the events of a team. Enter other people's data only if your work entitles you to. You answer for what you enter about others, and you confirm that you may hand it to the owner.`,
  ],
  ['Mode and Place of Processing the Data'],
  [
    'Methods of Processing',
    `Data travels between your device and the servers over encrypted connections. Access is limited to the members of an event's team and to the people whom your hospital has put in charge. On your device, the sign-in and the PIN are stored in an encrypted form, and the application locks itself when it has not been used for a while.`,
    `Staff of ${company} and of companies that run servers on its behalf see personal data only where their work on the service requires it, and are bound to secrecy. A list of these companies is available from the owner on request.`,
  ],
  [
    'Place',
    `Data is processed on your device and on the servers that the owner uses for your hospital. You can ask the owner where these stand. If data has to be moved to another country, this happens only under the safeguards that the law demands for it.`,
  ],
  [
    'Retention Time',
    `Records of events are kept for as long as your hospital decides, and account details for as long as the account exists, unless the law demands a longer time. Data that is no longer needed is deleted or made anonymous. What waits on your device to be sent stays there until the server has received it.`,
  ],
  [
    'The Use of the Collected Data',
    `The data serves to run the service: to sign you in, to guide the team through an event, to keep the devices of a team in step, to write the event's document and to send reminders. Members of a team see who has joined an event and who has entered what.`,
    `It also serves to answer your questions, to find faults and to make the application safer. It is not used for advertising, and it is not sold. Figures from which nobody can be recognised may be used to compare and improve care.`,
  ],
  [
    'Detailed Information on the Processing of Personal Data',
    `Apart from the purposes above, personal data is processed for the purpose that follows. For each service you find what it is, which data it receives and where it is processed.`,
  ],
  [
    'Analytics',
    `Analytics show how the application is used, so that slow or confusing screens are found and improved. The care that a patient receives is not their subject, and no entry of an event becomes part of them.`,
  ],
  [
    'Morvane Health Usage Records',
    `This analytics service is a part of the application. It notes which screens are opened and what kinds of events are started.`,
    `Its provider is ${company}, which may use the records only to improve the application, and never to judge the work of a person.`,
    `Personal data collected: e-mail address, hospital and usage data.`,
    `Place of processing: your device. The records are discarded when the application is closed.`,
  ],
  ['Additional Information about Data Collection and Processing'],
  [
    'Legal Action',
    `Personal data may be used in court, or in the steps that lead there, to defend against misuse of the application. The owner may have to disclose data when an authority lawfully demands it. Where it is allowed to, it tells you and your hospital beforehand.`,
  ],
  [
    "Additional Information about the User's Personal Data",
    `On request, the owner explains how a particular function of the application uses your data. The screens of the application may also explain this at the place where the data is asked for.`,
  ],
  [
    'System Logs and Maintenance',
    `To find faults, the application and its servers keep logs of what they do. The log of your device leaves it only with a request for help, or when you attach it to a problem report. Such logs can contain the address of your device and the number of your account, but neither passwords nor PINs.`,
  ],
  [
    'Information Not Contained in this Policy',
    `You can ask the owner for more details about the processing of data at any time, at the address given above. The owner answers as soon as it can, and within the time that the law sets.`,
  ],
  [
    'The Rights of Users',
    `You can ask whether data about you is stored, see it, and have it corrected, completed or deleted, as far as the law allows. You can also object to its processing. Write to the owner for this. The answer costs nothing, and nobody may treat you worse because you asked.`,
    `Records of patients belong to the hospital. Requests about them go to the hospital, and the owner helps it to answer them.`,
  ],
  [
    'Changes to this Policy',
    `The owner may change this policy and publishes the new text here. Look at the date at its end to see whether it has changed. If you don't agree with a change, stop using the application and ask for your account to be closed. Unless it says otherwise, a new text applies to all data that is stored at that time.`,
  ],
  [
    'Information about this Policy',
    `This policy was written by ${company} for the users of the application. An agreement between your hospital and ${company} may protect your data further. Where the two differ, the one that protects you better holds.`,
  ],
  ['Definitions and Legal References'],
  [
    'Personal Data',
    `Any information by which a person is known or can be recognised, alone or together with other information. Initials and a room number are personal data, too, as long as somebody can tell from them who is meant.`,
  ],
  [
    'Usage Data',
    `Information that arises by itself when the application is used, such as the time of a request, its result, the kind of device and the screens that were opened. By itself it rarely names a person, but together with an account it can.`,
  ],
  [
    'User',
    `Whoever uses the application. As a rule this is also the person whom the account data describes.`,
  ],
  [
    'Data Subject',
    `The living person to whom personal data refers: a user or a patient. Some rights can also be exercised by those who act for this person, such as a parent or a guardian.`,
  ],
  [
    'Data Processor',
    `A person, company or authority that processes personal data on behalf of the controller and as the controller says. Companies that run servers for the owner are processors, and so is the owner itself where it keeps records for a hospital.`,
  ],
  [
    'Data Controller',
    `Whoever decides why and how personal data is processed and protected. For this application it is the owner; for records of patients it is the hospital.`,
  ],
  [
    'This Application',
    `The Morvane Health app, on phones and in the browser, by which the data of users is collected.`,
  ],
  [
    'Cookies',
    `Small pieces of data that a page stores in a browser. The application uses none; in a browser it keeps its data in the storage that belongs to its page.`,
  ],
  [
    'Legal Information',
    `This policy is meant to satisfy the privacy laws of the places where the application is offered, among them those on health records. If a part of it can't be applied, the other parts stay as they are.`,
    `This policy relates solely to this application.`,
    `Latest update: December 25, 2026`,
  ],
];

/**
 * Flattens the parts into one list and keeps their order. The first text of a part becomes a
 * heading and the rest become paragraphs, which carry no `isHeading` and so count as not being
 * one. The first part gives three blocks: its heading, the name and the contact line. A part with
 * nothing but a heading, such as 'Mode and Place of Processing the Data', gives one. The 28 parts
 * make 66 blocks in all. The texts must stay different from each other, headings included, because
 * the screen uses them as React keys.
 */
export const privacyPolicy: readonly LegalBlock[] = PARTS.flatMap(([heading, ...paragraphs]) => [
  {text: heading, isHeading: true},
  ...paragraphs.map((text) => ({text})),
]);
