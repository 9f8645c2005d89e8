/*
 * Searches a vector linearly; the list alone decides T, not the item.
 */
#pragma once
#include <algorithm>
#include <type_traits>
#include <vector>

template <class T> bool Contains(const std::vector<T> &list, const std::type_identity_t<T> &item)
{
    return std::find(list.begin(), list.end(), item) != list.end();
}
