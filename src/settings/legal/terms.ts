/** The terms of use, block by block as they are shown. */
import {envVars} from '@/core/config';

/**
 * One block of the flat list that the terms are turned into. The nesting of sections and
 * paragraphs is gone at this point, so order carries the meaning: a clause belongs to the nearest
 * heading before it, and blocks before the first heading are the opening. A reader of the list
 * that sorts or filters it loses that link, since a block has no field for its section and no
 * identifier apart from its place.
 */
export interface LegalBlock {
  /**
   * Finished text, with the number and the company name already in it, for example "SECTION 3.
   * TERM AND TERMINATION" or "3.1 Term. This agreement begins when you accept it…". Whoever shows
   * a block adds no number of its own, or the clause would carry two. Number, caption and clause
   * run together in one string, so a caption can't be styled apart from its clause without
   * splitting the text again.
   */
  text: string;
  /**
   * True on the section headings and left out on the opening paragraphs and the clauses; the list
   * below never sets it to false. Test it for truthiness: a comparison with false would miss the
   * ordinary paragraphs, because the field is undefined there.
   */
  isHeading?: boolean;
}

/**
 * Read once, when this module loads, and written into the text at that moment, so a later change
 * of the setting doesn't reach terms that are already built. It goes into one place only, the
 * first opening paragraph, which introduces the short form "the Company" that the rest of the text
 * uses. A template literal doesn't fail on a missing value: without the setting, the agreement
 * would name "undefined" as its party.
 */
const company = envVars.COMPANY_NAME;

/**
 * The form in which the sections are written down, before they are numbered. It has no field for a
 * number because the number follows from the position in the list: a section put in front of
 * another moves the later ones up by one, together with their clauses, and nothing has to be
 * renumbered by hand. The type stays inside this module; the rest of the program gets blocks.
 */
interface Section {
  /**
   * Written without "SECTION", number or final period, since the first two are put in front when
   * the blocks are built. The capitals have to be typed here, because the title goes into the
   * heading unchanged: "TERM AND TERMINATION" at index 2 becomes "SECTION 3. TERM AND
   * TERMINATION".
   */
  title: string;
  /**
   * Pairs in the order in which they are numbered. Both halves are plain strings, so the compiler
   * doesn't notice when caption and clause are swapped; the caption comes first. It is written
   * without a final period, because the period and the space after it are added later: "Waiver"
   * becomes "6.6 Waiver. If the Company…", while "Waiver." would end in two periods. An empty list
   * is allowed by the type and would leave a heading with nothing under it.
   */
  paragraphs: readonly [caption: string, clause: string][];
}

/**
 * Shown before section 1, without number or caption. The first paragraph has to stay first,
 * because it introduces the name "the Company" on which the later text relies. Both quote the
 * button "Continue" and speak of a box to tick, so the wording holds only where the user accepts
 * the terms with exactly these controls. The test takes the first two blocks for the opening: a
 * third paragraph would be read as a clause without a number and fail there, and with only one,
 * the heading of section 1 would slip into its place.
 */
const OPENING = [
  `By ticking the box at the end of these terms and pressing "Continue", you agree to enter into this agreement with ${company} (the "Company") electronically, and you consent to receive this agreement, its changes and every notice that belongs to it in electronic form. You confirm that the device you are using can show these terms in full, and that you are able to read them and to keep a copy. If you do not wish to agree electronically, do not tick the box, and do not use the software.`,
  `Ticking the box and pressing "Continue" while you are signed in with your own account is your electronic signature. It has the same force as a signature by your own hand on paper. The e-mail address of your account, together with your password, your personal identification number or the fingerprint or face check of your device, identifies you as the person who has signed. You agree not to contest the validity of this agreement on the ground that it was made or signed electronically.`,
];

/**
 * The order here is the numbering that users see. Clauses refer to each other by subject and not
 * by number, as 3.3 does with "the paragraphs on responsibility, liability, indemnification and
 * confidentiality", so moving a section breaks no reference, but dropping or renaming one of those
 * subjects does. The test expects 5, 4, 3, 3, 4 and 10 paragraphs and has to change along with
 * them. Some clauses describe how the software behaves, such as recording without a connection in
 * 1.5 or keeping the first entry visible in 2.3; a change of that behaviour needs a look at the
 * text too.
 */
const SECTIONS: readonly Section[] = [
  {
    title: 'ACCESS TO THE SOFTWARE',
    paragraphs: [
      [
        'Right to use',
        `For as long as this agreement lasts, the Company grants you a personal, limited, revocable right, which is neither exclusive nor transferable, to install the software on devices that you own or control and to use it in your work as a member of a care team. The right covers the software in the form in which the Company provides it, with the updates that the Company chooses to release. Every right that is not expressly granted in this agreement stays with the Company and its licensors. The right extends to the documentation and the training material that the Company publishes for the software, and these terms apply to them in the same way.`,
      ],
      [
        'Your account',
        `You need an account of your own to use the software, except where the software itself lets you begin the record of a resuscitation before you sign in. You agree to give correct and complete details about yourself, your profession and your hospital, and to keep them up to date. An account belongs to one person. You may not let anybody else use it, and you may not use the account of another person, not even within the same team or during the same event. If you change your employer, you keep your account only if the new employer agrees to it, and you no longer use it to reach the events of the old one.`,
      ],
      [
        'Access through your hospital',
        `Your hospital or employer may have an agreement of its own with the Company. In that case your hospital decides who may use the software, which of its functions are available to you, which protocols and dosing tables it shows and how long records are kept. If your hospital's agreement with the Company says something else than these terms about the hospital's own rights and duties, the hospital's agreement prevails on that point. Questions about these settings go to the people of your hospital who look after the software, since the Company may not change them without the consent of the hospital.`,
      ],
      [
        'Limits of use',
        `You may not copy, sell, rent, lend or publish the software, nor make it available to people who have no account. You may not change it, take it apart or try to discover its source code, except where the law allows this in spite of such a clause. You may not test or get around its security measures, disturb its servers, read data that is not meant for you, or use the software to build a product that competes with it. You may not remove or cover notices of copyright, warnings or the name of the Company. Independent tests of security are welcome if you have agreed on them with the Company beforehand in writing.`,
      ],
      [
        'Changes and availability',
        `The Company may improve, change or discontinue functions of the software, and may require you to install a new version before you go on using it. The Company works to keep its servers available at all times, but maintenance, faults of networks and events outside its control can interrupt them. The software goes on recording on your device while it has no connection and sends its records later. You remain responsible for having another way to document care at hand. Before you rely on the software in a new place, you make sure that your device has a connection there and enough power for the length of an event.`,
      ],
    ],
  },
  {
    title: "THE USER'S RESPONSIBILITY FOR USE",
    paragraphs: [
      [
        'Clinical judgment',
        `The software supports trained clinicians. It reminds, measures time, calculates and records, but it does not examine a patient, make a diagnosis or decide on a treatment. You alone, together with your team, are responsible for every clinical decision. Before you give a medication, a shock or any other treatment, you check that the dose, the energy, the route and the timing shown are right for the patient before you. Where the software and your judgment or your hospital's policy differ, you follow your judgment and that policy. You also check that a prompt, a timer or an alarm of the software has not been missed because the sound of the device was off, its battery was empty or another application was in use.`,
      ],
      [
        'Qualification',
        `You confirm that you hold the licences, certificates and training that your profession requires for the care you give, and that you use the software only within the limits of your profession and of the duties that your hospital has given you. You agree to learn how the software works before you rely on it at the bedside, and to take part in the training that your hospital asks for. The software does not replace certification in basic or advanced life support. If you use the software in training, you mark such events as training, so that nobody takes them for the care of a real patient.`,
      ],
      [
        'Accuracy of records',
        `What you enter becomes part of the record of an event and may become part of the patient's medical record. You agree to enter only what is true, to choose the right patient, and to correct mistakes as soon as you notice them. Times are taken from the clock of your device, so you keep that clock set automatically. You review the document of an event before you sign it, send it on or file it in a medical record. Later additions and corrections are stored with your name and the time at which you made them, and the first entry stays visible to those who review the event.`,
      ],
      [
        'Safekeeping of devices and passwords',
        `You protect every device on which you use the software with a lock of its own, keep your password and your personal identification number to yourself, and sign out before you hand a shared device to somebody else. If a device is lost or stolen, or if you suspect that another person knows your password, you change the password and tell your hospital and the Company without delay. You answer for what is done under your account until you have told them. You do not use the software on devices whose built-in protection has been removed, and you install the updates of the operating system that its maker recommends.`,
      ],
    ],
  },
  {
    title: 'TERM AND TERMINATION',
    paragraphs: [
      [
        'Term',
        `This agreement begins when you accept it and lasts until it is ended in one of the ways described in this section. The Company may ask you to accept a new version of these terms from time to time. If you do not accept the new version, this agreement ends, and with it your right to use the software. Events that you have recorded before that moment are kept for your hospital in the same way as all others. A new version takes effect when you accept it, and it does not change what applied to events that took place before.`,
      ],
      [
        'Termination',
        `You may end this agreement at any time by removing the software from your devices and asking the Company to close your account. The Company may suspend or close your account if you break these terms, if your hospital asks for it or no longer has an agreement with the Company, or if this is necessary to protect patients, other users or the servers. Where it is possible and safe, the Company tells you beforehand and gives you the opportunity to put the matter right. Closing an account does not release you from duties that arose before, and it gives you no claim to a refund or to compensation, unless the law provides for one.`,
      ],
      [
        'Effect of termination',
        `When this agreement ends, your right to use the software ends at once, and you remove the software and all copies of it from your devices. Records that have not yet been sent to the servers can be lost when you do so; therefore you connect the device and let it send them first. The paragraphs on responsibility, liability, indemnification and confidentiality, and every other paragraph that by its nature is meant to last, stay in force after the end of this agreement. On request, your hospital can give you copies of those records that you need to fulfil duties of your profession, as far as the law allows it.`,
      ],
    ],
  },
  {
    title: 'DISCLAIMER, LIMITATION OF LIABILITY AND INDEMNIFICATION',
    paragraphs: [
      [
        'Disclaimer',
        `The software is provided as it is and as it is available. To the extent that the law allows, the Company gives no warranty of any kind, whether express, implied or statutory, including any warranty of merchantability, of fitness for a particular purpose, of title and of freedom from the rights of others. The Company does not warrant that the software is free of errors, that it works without interruption, that its protocols reflect the latest guidelines at every moment, or that it meets the requirements of your hospital. No advice or information that you receive from the Company creates a warranty. The protocols and dosing tables shown may have been chosen or changed by your hospital, and the Company does not check whether they are suitable for a particular patient.`,
      ],
      [
        'Limitation of liability',
        `To the extent that the law allows, neither the Company nor its licensors, suppliers, employees and agents are liable to you for indirect, incidental, special, exemplary or consequential damage, for lost profit, lost data or the cost of a replacement, or for any claim that arises from the care of a patient, whatever its legal ground, even if they knew that such damage was possible. Their total liability to you under this agreement is limited to one hundred dollars. Nothing in this agreement limits liability that by law cannot be limited. This limit applies to all claims together, not to each of them, and it applies even if a remedy named in this agreement fails to achieve its purpose.`,
      ],
      [
        'Indemnification',
        `You agree to defend and indemnify the Company, its licensors, employees and agents against claims of others, including reasonable legal fees, that arise because you have used the software contrary to this agreement, contrary to the law or contrary to the standards of your profession, or because you have entered or disclosed data that you were not allowed to enter or disclose. The Company tells you of such a claim without delay, leaves its defence to you if you ask for it, and supports you in it as far as is reasonable. You do not settle such a claim in a way that admits a fault of the Company or places a duty on it, unless the Company has agreed to that settlement in writing.`,
      ],
    ],
  },
  {
    title: 'CONFIDENTIALITY',
    paragraphs: [
      [
        'Patient information',
        `The software can hold information about patients that the law protects. You look at it, enter it and pass it on only as far as the care of the patient, the tasks that your hospital has given you and the law allow. You do not take pictures of the screen, and you do not send documents to private addresses or to people who have no part in the care of the patient. If information reaches the wrong person, you report this to your hospital at once. This duty has no end: it goes on after the event is over, after you have left your hospital and after this agreement has ended.`,
      ],
      [
        'How the Company handles patient information',
        `The Company handles information about patients on behalf of your hospital, under the agreement that the two have made for this purpose and under the laws that apply to it. The Company protects this information by technical and organisational measures, gives its own people access only as far as their work requires it, and does not sell it. Your hospital, not the Company, decides on requests of patients who wish to see, correct or erase information about themselves. If the security of this information is breached, the Company informs your hospital within the time that the law and their agreement prescribe, and helps it to inform those concerned.`,
      ],
      [
        'Information of the Company',
        `Parts of the software and of its documentation that are not public, such as the way in which protocols are built, unreleased functions and the results of tests, are confidential information of the Company. You use them only to work with the software, and you do not disclose them to others. This does not apply to what is public without your doing, what you knew already, or what a court or an authority orders you to disclose, provided that you tell the Company beforehand where the law allows it. When this agreement ends, you return or destroy the copies that you still have, and confirm this to the Company if it asks you to.`,
      ],
      [
        'Use of data without names',
        `The Company may collect data about how the software is used and how it performs, and may derive figures from recorded events, in order to keep the software safe, to improve it and to help hospitals compare and improve their care. Before such figures are used for any purpose beyond the service to your hospital, everything is removed from them by which a patient, a user or a hospital could be recognised, in the way in which the law prescribes it. Nobody may try to find out from such figures whom they once concerned, and the Company binds everybody to this rule to whom it passes them on.`,
      ],
    ],
  },
  {
    title: 'GENERAL PROVISIONS',
    paragraphs: [
      [
        'Ownership',
        `The software, its texts, pictures, sounds and protocols and all changes to them belong to the Company and its licensors and are protected by copyright, trademark and other laws. This agreement gives you a right to use them and does not sell them to you. If you send the Company a suggestion, the Company may use it freely and without payment. Your records and the records of your hospital do not become the property of the Company. The names and logos of the Company may be used only with its written consent, except to refer to the software truthfully.`,
      ],
      [
        'Notices',
        `The Company sends you notices within the software or to the e-mail address of your account, and they count as received on the day after they were sent. You send notices to the Company through the help request of the software or to the address that the Company names for this purpose. You keep your e-mail address up to date, so that notices about the safety of the software reach you. Notices about faults that could endanger patients may also be shown when the software starts, and you read them before you go on.`,
      ],
      [
        'Governing law',
        `This agreement is governed by the laws of the state in which the Company has its principal place of business, without regard to rules that would lead to the law of another place. The courts of that state have exclusive jurisdiction over disputes that arise from this agreement, unless the law of the place where you live gives you a right to another court that cannot be waived. Before either side goes to court, both try for thirty days to settle the dispute by talking to each other. Nothing in this paragraph keeps either side from asking a court for a provisional order where waiting would cause harm that cannot be made good. The United Nations convention on the international sale of goods does not apply.`,
      ],
      [
        'Assignment',
        `You may not transfer this agreement, or any right or duty under it, to another person without the written consent of the Company. The Company may transfer this agreement to a company that belongs to the same group, or to one that takes over the business to which the software belongs. In that case the Company tells you, and your rights under this agreement remain the same. A transfer contrary to this paragraph has no effect. Your hospital may ask the Company to move your account to another part of the same hospital group; this does not count as a transfer.`,
      ],
      [
        'Severability',
        `If a court finds that a provision of this agreement is invalid or cannot be enforced, the other provisions stay in force. The invalid provision is then replaced by a valid one that comes as close as possible to what the invalid one was meant to achieve. The same applies if this agreement turns out to have a gap. A provision that is too broad applies as far as the law allows it, and is not void as a whole for that reason alone.`,
      ],
      [
        'Waiver',
        `If the Company does not enforce a provision of this agreement at once, or lets a breach of it pass, this does not mean that it gives up the right to do so later. A waiver counts only if it is given in writing, and only for the case for which it is given. The acceptance of a payment, or continued access to the software, is not a waiver either.`,
      ],
      [
        'Events beyond control',
        `Neither side is liable for a delay or a failure that is caused by events beyond its reasonable control, such as natural disasters, epidemics, war, strikes, acts of authorities, or failures of power, of telephone networks or of the internet. The side that is affected tells the other as soon as it can, and takes up its duties again as soon as the event has passed. Your duty to care for patients by other means during such an event remains as it is.`,
      ],
      [
        'Export and sanctions',
        `You may not use, export or hand on the software contrary to the export and sanctions laws that apply to you or to the Company. You confirm that you do not live in a country, and are not on a list of persons, to which the Company may not provide the software under these laws. If this changes while the agreement lasts, you tell the Company at once and stop using the software until it has answered you.`,
      ],
      [
        'Stores and devices',
        `If you have obtained the software from the store of the maker of your device, this agreement is made between you and the Company alone. The operator of the store is not responsible for the software, for its maintenance or for claims about it. You also keep to the rules of that store. The operator of the store may rely on this paragraph as if it were a party to this agreement. If these terms and the rules of the store differ about the use of the software, the stricter of the two applies to you.`,
      ],
      [
        'Entire agreement',
        `This agreement, together with the privacy policy and, where there is one, the agreement between your hospital and the Company, is the whole agreement between you and the Company about the software. It replaces all earlier agreements about it, whether written or spoken. Headings and captions serve only for orientation. Changes to this agreement are valid only if the Company publishes them in the software and you accept them there. If this agreement is translated, the English version decides. No partnership, employment or agency between you and the Company arises from it.`,
      ],
    ],
  },
];

/**
 * Built once at load: 2 opening paragraphs, 6 headings and 29 clauses make 37 blocks. Indexes 0
 * and 1 hold the opening, 2 the heading of section 1, 3 to 7 its clauses 1.1 to 1.5, and 8 the
 * heading of section 2. flatMap removes the one level of nesting that the inner arrays bring; with
 * map, the list would hold an array for each section. By its own words in 3.1 and 6.10, the
 * agreement changes for users only when they accept the new version, so an edit of the wording is
 * more than a correction of text.
 */
export const termsOfUse: readonly LegalBlock[] = [
  ...OPENING.map((text) => ({text})),
  ...SECTIONS.flatMap(({title, paragraphs}, index) => {
    // Indexes count from 0 and sections from 1. Heading and clauses share this one number, so they
    // can't drift apart. For the last section, index 5 gives 6, and its tenth pair, at place 9,
    // becomes "6.10 Entire agreement. This agreement, together with…". Such a number is text and
    // not a decimal: 6.10 follows 6.9 and differs from 6.1. The test's patterns read a single
    // digit for the section, so a tenth section would need wider ones.
    const section = index + 1;
    // The heading goes first, then the clauses in the order of their pairs, because a block finds
    // its section only through the heading before it. The two forms differ: the number of a
    // heading ends in a period, as in "SECTION 4. ", while that of a clause is followed by a space
    // alone, as in "4.2 Limitation of liability. ". The test matches both forms exactly, the
    // spaces included, so a change of punctuation here makes its patterns find nothing.
    return [
      {text: `SECTION ${section}. ${title}`, isHeading: true},
      ...paragraphs.map(([caption, clause], place) => ({
        text: `${section}.${place + 1} ${caption}. ${clause}`,
      })),
    ];
  }),
];
