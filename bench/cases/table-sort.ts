import type { BenchCase } from '../harness';
import { measureTableSort } from '../support/table-page';

/** 50,000 rows by a text column, from the click on its header until the rows are laid out. */
const tableSort: BenchCase = () => measureTableSort();

export default tableSort;
