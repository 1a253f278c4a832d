/*
 * Keeps a fixed set of module and program numbers in an index that is filled once and then only
 * searched. Both numbers form the key, because program numbers repeat between modules, as 35 does
 * in modules 7 to 10.
 */
#include "framework/reports/report_exection_list.h"

const TReportExectionList& TReportExectionList::Instance() {
    // Built on the first call, and just once even if several threads call together.
    static const TReportExectionList list;
    return list;
}

TReportExectionList::TReportExectionList() {
    const std::pair<int, std::vector<int>> programs[] = {
        {1, {24, 123}},
        {4, {244, 246}},
        {5, {44}},
        {6, {10, 12}},
        {7, {35}},
        {8, {35}},
        {9, {35}},
        {10, {35}},
        {12, {100, 238, 240, 250, 253, 256, 267, 278, 279, 280, 283, 287, 289, 293, 296}},
        {14, {90}},
        {16, {90, 97}},
        {21, {8}},
        {27, {3, 7}},
        {28, {34}},
        {30, {1, 78, 81, 86, 87, 88, 89, 90, 91, 92, 93, 94, 95, 96, 97, 98}},
        {35, {36}},
        {40, {22}},
        {43, {17, 18, 19, 20, 21, 25, 27, 30}},
        {48, {46}},
    };
    // Each program gets its own entry: {4, 244} is found, {4, 245} is not.
    for (const auto& [module, numbers] : programs)
        for (const int program : numbers) index_.Add({module, program}, {module, program});
}
