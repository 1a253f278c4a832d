/*
 * Turns the paid items of one employee into debit lines in the staged journal. DistributeItem lets
 * the item's rule choose weighted places, splits the amount by these weights and writes a line for
 * each place. It also gathers the lines in costsSoFar_, from which items with the rule
 * LikeOtherLines take their weights. Such items must therefore be distributed after the costs that
 * they follow.
 */
#include "module/accounting/cost_lines.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

namespace {

constexpr double NegligibleWeight = 1e-9;

// Whether the item is a remission for research. These only go to cost centres that do research.
bool IsResearchRemission(ItemKey item) { return item.kind == EmployerCost && (item.number == 11 || item.number == 13); }

}  // namespace

CostLines::CostLines(StagedJournal& journal, const TransferredEmployee& employee)
    : journal_(journal), employee_(employee), tracksProjects_(Session().Proje_Uygulamasi() == u'E') {}

void CostLines::BuildEarningLines() {
    // Earnings that are distributed like the other lines must come last.
    for (const bool follows : {false, true})
        for (const PaidItem& paid : employee_.items)
            if (paid.item.kind < Deduction &&
                follows == (journal_.Mappings().Rule(paid.item).kind == CostRule::LikeOtherLines))
                DistributeItem(paid.item, paid.days, paid.amount);
}

void CostLines::DistributeItem(ItemKey item, double days, double amount) {
    if (amount == 0) return;
    const CostRule& rule = journal_.Mappings().Rule(item);
    Places places;
    switch (rule.kind) {
        case CostRule::FixedCentre:
            if (!rule.centre.isEmpty()) places = {{rule.centre, employee_.project, 1}};
            break;
        case CostRule::ByAttendance: places = ByAttendance(item, days); break;
        case CostRule::ByWorkedDays: places = ByWorkedDays(item); break;
        case CostRule::LikeOtherLines: places = LikeCostsSoFar(item); break;
        default: break;
    }
    std::erase_if(places, [](const Place& place) { return std::abs(place.weight) < NegligibleWeight; });
    std::vector<double> weights;
    double whole = 0;
    for (const Place& place : places) whole += weights.emplace_back(place.weight);
    // Catches an empty list, such as a fixed rule without a centre, and also weights that cancel
    // out, such as 500 and -500, by which nothing can be divided.
    if (std::abs(whole) < NegligibleWeight) {
        places = {OwnPlace(1)};
        weights = {1};
    }

    // Only the proportions of the weights matter. They may be parts of 1, days or amounts,
    // depending on the rule: 3000 over 20 and 10 days gives 2000 and 1000.
    const std::vector<double> shares = SplitByWeights(amount, weights);
    for (auto share = shares.begin(); const Place& place : places) {
        StagingLine line = journal_.DebitLine(&employee_, item, place.centre, place.project);
        line.amount = *share++;
        line.isFromAttendance = place.isFromAttendance;
        line.sharesExtraCost = rule.kind != CostRule::FixedCentre;
        if (rule.kind == CostRule::FixedCentre && !rule.account.isEmpty()) line.account = rule.account;
        journal_.WriteStagingLine(&employee_, line);
        const QString project = tracksProjects_ && !place.project.isEmpty() ? place.project : u"99999999"_s;
        // Lines that follow others aren't added, so that each later follower is spread by the same
        // original costs.
        if (rule.kind != CostRule::LikeOtherLines) Add(costsSoFar_, {place.centre, project, line.amount});
    }
}

// Centres are compared as the database does, projects exactly. A merged place keeps the spelling
// and the attendance mark of the first one.
void CostLines::Add(Places& places, const Place& place) {
    const auto same = std::ranges::find_if(places, [&](const Place& known) {
        return CompareAsDatabase(known.centre, place.centre) == 0 && known.project == place.project;
    });
    if (same == places.end())
        places.push_back(place);
    else
        same->weight += place.weight;
}

CostLines::Place CostLines::PlaceOf(const CentreAttendance& attendance, double weight) const {
    return {attendance.centre, tracksProjects_ ? attendance.project : QString(), weight, true};
}

// Days of the item that no attendance row covers count for the employee's own cost centre.
CostLines::Places CostLines::ByAttendance(ItemKey item, double days) const {
    // Ratio rows are measured against the sum of the item's rows, the others against its days.
    // With 30 days and rows of 10 and 15, the weights are 1/3 and 1/2, and 1/6 is left for the
    // employee's own centre. If the rows exceed the days, nothing is left and the split scales the
    // weights down.
    double all = 0;
    for (const CentreAttendance& row : employee_.attendance)
        if (row.item == item) all += row.value;
    Places places;
    double rest = 1;
    for (const CentreAttendance& row : employee_.attendance) {
        const double base = row.isRatio ? all : days;
        if (row.item != item || base == 0) continue;
        Add(places, PlaceOf(row, row.value / base));
        rest -= row.value / base;
    }
    // Not merged by Add, so this part stays a line without the attendance mark even if a row names
    // the same centre.
    if (rest > 0) places.push_back(OwnPlace(rest));
    return places;
}

CostLines::Places CostLines::ByWorkedDays(ItemKey item) const {
    Places places;
    for (const CentreAttendance& row : employee_.attendance)
        if (row.isWorkedDay && (row.isOfResearch || !IsResearchRemission(item))) Add(places, PlaceOf(row, row.value));
    return places;
}

// Filters a copy, because later items still need all the costs. If no centre remains,
// DistributeItem falls back on the employee's own.
CostLines::Places CostLines::LikeCostsSoFar(ItemKey item) const {
    Places places = costsSoFar_;
    if (IsResearchRemission(item))
        std::erase_if(places, [this](const Place& place) { return !journal_.Mappings().IsOfSpecialLaw(place.centre); });
    return places;
}
