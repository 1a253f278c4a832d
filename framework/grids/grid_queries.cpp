#include "framework/grids/grid_queries.h"

#include "framework/data/zel_strings.h"
#include "framework/foundation/type_library.h"
#include "platform/runtime/handles.h"

namespace {

constexpr QStringView EventsId = u"{9A47C3E1-6B25-4D0F-B8A3-51E7D2C90F64}";
const TypeLibraryEntry entry(QueryLibraryId, EventsId);

IZelJastrel WrapWithoutOwning(TXQuery* query) {
    return query ? std::make_shared<TZelComQuery>(query, false, GetThreadStackGlobal()) : nullptr;
}

}  // namespace

TZelCQEvent::TZelCQEvent() : TBasisAutoIntfObject(QueryTypeLibrary, EventsId, QueryLibraryId) {}

const AutomationMembers& TZelCQEvent::Members() const {
    static const AutomationMembers members = MembersOf<TZelCQEvent>(u"IZelJastrelEvents"_s)
                                                 .Method(u"OnRetrieveData"_s, &TZelCQEvent::OnRetrieveData)
                                                 .Method(u"OnDataChanged"_s, &TZelCQEvent::OnDataChanged);
    return members;
}

GridQueries::GridQueries(TComponent& grid)
    : own_(std::make_unique<TXQuery>(nullptr)), sink_(std::make_shared<TZelCQEvent>()) {
    own_->SetName(u"IntGridQ_%1"_s.arg(HandleOf(&grid)));
    Choose();
}

// A script may keep the event sink longer than the grid exists, so its handlers are removed.
GridQueries::~GridQueries() {
    sink_->RecordsRetrieved.Clear();
    sink_->RecordChanged.Clear();
    DetachFromSource();
}

void GridQueries::SetSourceQuery(TXQuery* query) {
    sourceXQ_ = query;
    usage_ = query ? ucSourceXQ : ucLocalXQ;
    Choose();
}

void GridQueries::SetSourceCQuery(IZelJastrel query) {
    sourceCQ_ = std::move(query);
    localCQ_.reset();
    usage_ = sourceCQ_ ? ucSourceCQ : ucLocalXQ;
    Choose();
}

void GridQueries::SetLocalCQuery(IZelJastrel query) {
    localCQ_ = std::move(query);
    usage_ = localCQ_ ? ucLocalCQ : ucLocalXQ;
    Choose();
}

IZelJastrel GridQueries::Source() const { return source_ && source_->HasQuery() ? source_ : nullptr; }

void GridQueries::Choose() {
    DetachFromSource();
    session_ = ThreadSession;
    if (usage_ == ucLocalCQ) {
        shown_ = localCQ_;
        return;
    }
    const bool followsAutomation = sourceCQ_ && sourceCQ_->HasQuery();
    if (followsAutomation) localCQ_ = sourceCQ_->Clone();
    shown_ = followsAutomation ? localCQ_ : WrapWithoutOwning(own_.get());
    source_ = followsAutomation ? sourceCQ_ : WrapWithoutOwning(sourceXQ_);
    if (source_) source_->SetCQEvents(sink_);
}

void GridQueries::UseCurrentSession() {
    if (session_ != ThreadSession && !sourceCQ_) Choose();
}

void GridQueries::DetachFromSource() {
    if (source_ && source_->CQEvents() == sink_) source_->SetCQEvents(nullptr);
    source_.reset();
}
