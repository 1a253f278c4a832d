/*
 * Declares the conversion of a cell format to ordered JSON.
 */
#pragma once

#include <nlohmann/json_fwd.hpp>

class TCellFormat;

struct TCellFormatFactory {
    static nlohmann::ordered_json ToJson(const TCellFormat& format);
};
