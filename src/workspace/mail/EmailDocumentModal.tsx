import type {DocumentSection} from '@/scenariomodel/document';

export interface EmailDocumentModalProps {
  visible: boolean;
  /** Gives the document as the tab shows it at that moment. */
  readDocument: () => DocumentSection[];
  onCancel: (visible: false) => void;
}

/** Not there yet: the form that sends the document. */
export const EmailDocumentModal = (_props: EmailDocumentModalProps) => null;
