/*
 * Holds the privacy policy as data: opening paragraphs, a contact address and sections whose
 * clauses mix plain text, subheadings and links. `LegalSectionsComponent` tells these forms apart
 * by their shape, and mail from web links by the start of the address. Addresses that are used
 * more than once, or that share a beginning, are built from the constants at the top.
 */
import { type LegalSection } from './legal-text';

/**
 * Two sections link here. The text that the user sees is written out in each clause, so a new
 * address has to be changed there as well.
 */
const GROUP_SITE = 'https://www.morva-group.example';
/**
 * Without a slash at the end, because the links to the two forms add `/questions` and `/requests`
 * themselves.
 */
const PRIVACY_PORTAL = 'https://privacy.morva-group.example';

/**
 * The bare address, as it is both shown as the link's text and put after `mailto:` to form its
 * target. That prefix is what makes the clause a mail link; without it the address would go to the
 * desktop bridge like a web page.
 */
export const privacyContact = 'privacy@morva.example';

/**
 * Strings only, so these paragraphs can hold no link; a sentence that needs one belongs in a
 * section.
 */
export const privacyOpening: readonly string[] = [
  'Your privacy matters to us. This policy tells which personal data Morva Pallex processes, why it does so and what your rights are.',
  'It covers the program and the online services that the program uses. It does not cover services of others that you use with your device.',
];

/**
 * A clause holds one link at most, so a sentence with two has to be split. Spaces and punctuation
 * around a link belong to `before` and `after`, since nothing is added between the parts. Lists
 * are written as clauses that start with a dash, and each counts as a clause: with clause numbers
 * switched on, the first purpose would read '2.2 - to find updates'.
 */
export const privacyPolicy: readonly LegalSection[] = [
  {
    title: 'Who is responsible for your data?',
    clauses: [
      {
        before: 'The data controller is Morva, a company of the Morva group (',
        link: 'www.morva-group.example',
        address: GROUP_SITE,
        after: ').',
      },
      {
        before: 'You can write to us at ',
        link: privacyContact,
        address: `mailto:${privacyContact}`,
        after: '.',
      },
      { subheading: 'Data protection officer' },
      {
        before: 'Our data protection officer answers your questions. For anything general, use the ',
        link: 'form for general questions',
        address: `${PRIVACY_PORTAL}/questions`,
        after: '.',
      },
      {
        before: 'To see, correct or delete your data, use the ',
        link: 'form for requests about your data',
        address: `${PRIVACY_PORTAL}/requests`,
        after: '.',
      },
    ],
  },
  {
    title: 'Why do we process your data?',
    clauses: [
      'We process data for these purposes:',
      '- to find updates for the program and for your devices',
      '- to find out how the program is used and to improve it',
      '- to help you when you contact our support',
      'The legal basis is our legitimate interest in products that work well, and your consent where we ask for it.',
    ],
  },
  {
    title: 'Cookies or similar technologies',
    clauses: [
      'The program stores an identifier on your computer, so that reports of the same installation can be told from others. It does not use it for advertising.',
    ],
  },
  {
    title: 'How long do we keep your data?',
    clauses: [
      'We keep data about the use of the program for up to two years. Then it is deleted or made anonymous.',
      'Data that you send to our support is deleted when your case has been closed for a year.',
    ],
  },
  {
    title: 'Which data do we collect?',
    clauses: [
      'We collect the following data from the program itself:',
      '- the models, serial numbers and firmware versions of your devices',
      '- the version of the program and of your operating system',
      '- which functions are used, and errors that occur',
      'A diagnostics report is made only when you ask for it, and it leaves your computer only when you send it.',
    ],
  },
  {
    title: 'Who receives your data?',
    clauses: [
      {
        before:
          'We share data with companies of our group where they take part in our services. They are listed at ',
        link: 'www.morva-group.example',
        address: GROUP_SITE,
        after: '.',
      },
      'Suppliers who run our services process data on our behalf and only as we tell them to.',
    ],
  },
  {
    title: 'International transfers',
    clauses: [
      'Some recipients are in countries outside the European Economic Area. We make sure by contract that your data is protected there as well.',
    ],
  },
  {
    title: 'Your rights',
    clauses: [
      'You have the right to see your data, to have it corrected or deleted, to restrict its processing, to receive a copy of it and to object to its processing.',
      {
        before:
          'If you think that we handle your data wrongly, you can complain to the data protection authority at ',
        link: 'www.data-protection-authority.example',
        address: 'https://www.data-protection-authority.example',
        after: '.',
      },
    ],
  },
  {
    title: 'Security measures',
    clauses: [
      'We protect your data with technical and organisational measures, such as encryption and limited access. We review them regularly.',
    ],
  },
  {
    title: 'Additional information for residents of California',
    clauses: [
      'We do not sell your personal information.',
      'You have the right to know which personal information we have collected about you and to have it deleted. You will not be treated differently for using these rights.',
    ],
  },
];
