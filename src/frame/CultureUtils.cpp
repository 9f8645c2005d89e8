/*
 * Turns price text into a number by dropping every comma, so "1,299.99" is read as 1299.99.
 */
#include "frame/CultureUtils.h"
#include "engine/base/Log.h"

float CultureUtils::ParsePrice(std::string_view text)
{
    std::string digits(text);
    std::erase(digits, ',');
    // The fallback -1e9 marks a failed read, so 0 stays a valid price.
    const double price = ToNumber(digits, -1e9);
    if(price > -1e9)
        return float(price);
    if(!text.empty())
        Log::Error("解析价格{0}时出错:{1}", text, "not a number");
    return 0;
}
