import { useIntl } from 'react-intl';

export interface FormattedDateProps extends Intl.DateTimeFormatOptions {
  value: Date | number | string;
  date?: boolean;
  time?: boolean;
}

const DATE: Intl.DateTimeFormatOptions = { year: 'numeric', month: 'short', day: '2-digit' };
const TIME: Intl.DateTimeFormatOptions = { hour: 'numeric', minute: 'numeric', hourCycle: 'h23' };

/** Further properties are date-format fields: they replace the usual ones, and an undefined one removes it. */
export const FormattedDate = ({ value, date, time, ...fields }: FormattedDateProps) =>
  useIntl().formatDate(value, { ...(date && DATE), ...(time && TIME), ...fields });
