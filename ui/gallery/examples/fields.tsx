import { Toast } from '../../services/toast';
import { SearchInput } from '../../widgets/SearchInput';

export const SearchInputs = () => (
  <div className="row">
    <SearchInput onChange={text => Toast.show(text || '—')} />
    <SearchInput placeholder="搜索成员、部门" />
  </div>
);
