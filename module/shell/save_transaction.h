#pragma once

#include <functional>
#include <span>

class TXQuery;

// What belongs to the post or delete of a form's query stands or falls with it, and no run of another clerk comes
// between. BeginSave is the last thing that BeforePost or BeforeDelete does, CompleteSave the first in AfterPost or
// AfterDelete; each takes the statements that go before or after the query's own.
void BeginSave(TXQuery& query, const std::function<void()>& before = {});
// After a failure all is undone, `afterRollback` may put back what other queries showed, the user is told why and the
// post aborts: the query still has what was entered, to be corrected and stored again.
void CompleteSave(TXQuery& query, const std::function<void()>& after = {},
                  const std::function<void()>& afterRollback = {});
// The companions are posted along: after a failure, also one of the commit, they still have what was entered, too.
void CompleteSave(TXQuery& query, std::span<TXQuery* const> companions);

// Does both around each post and delete whose handlers don't.
void WrapSavesInTransaction(TXQuery& query);
