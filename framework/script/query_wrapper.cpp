/*
 * Registers the query wrapper and creates a TZelComQuery on demand; an object that isn't a TXQuery
 * throws std::bad_cast.
 */
#include "framework/script/query_wrapper.h"

#include "framework/data/zel_com_query.h"
#include "moc_query_wrapper.cpp"

namespace {

const ClassRegistration<ZelPTXQuery> factory;

}  // namespace

std::shared_ptr<AutomationObject> ZelPTXQuery::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<TZelComQuery>(&dynamic_cast<TXQuery&>(*object), false, GetThreadStackGlobal());
}
