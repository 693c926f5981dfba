import readXlsxFile from 'read-excel-file/node';

/** The sheets of an Excel file, given by its path or its bytes, as a reader other than our writer sees them. */
export const readSheets = (file: string | Buffer) => readXlsxFile(file);
