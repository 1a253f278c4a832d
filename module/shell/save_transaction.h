#pragma once

#include <functional>
#include <span>

class TXQuery;

// Keeps everything that belongs to the post or delete of a form's query in one transaction, which no run of another
// clerk can interrupt. Call BeginSave at the end of BeforePost or BeforeDelete, and CompleteSave at the start of
// AfterPost or AfterDelete. `before` and `after` run the statements that go before or after the query's own.
void BeginSave(TXQuery& query, const std::function<void()>& before = {});
// After a failure everything is rolled back, `afterRollback` may restore what other queries showed, and the user is
// told why. The post aborts, and the query keeps the input, so it can be corrected and stored again.
void CompleteSave(TXQuery& query, const std::function<void()>& after = {},
                  const std::function<void()>& afterRollback = {});
// Also posts the companion queries. After a failure, even of the commit, they keep their input, too.
void CompleteSave(TXQuery& query, std::span<TXQuery* const> companions);

// Wraps each post and delete of the query in BeginSave and CompleteSave, unless its own handlers do so.
void WrapSavesInTransaction(TXQuery& query);
