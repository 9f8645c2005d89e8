#pragma once
#include <array>

// Lets the player rate with a survey's row of five stars. `rating` starts at 0 (not rated) and must outlive the row's handlers.
template <class Row> void BindStarRating(Row &row, int &rating)
{
    rating = 0;
    const std::array stars = {&row.m_Star1, &row.m_Star2, &row.m_Star3, &row.m_Star4, &row.m_Star5};
    for(std::size_t tapped = 0; tapped < stars.size(); ++tapped)
        stars[tapped]->OnClick([stars, tapped, &rating] {
            rating = int(tapped) + 1;
            for(std::size_t i = 0; i < stars.size(); ++i)
                stars[i]->m_IsSelected.Select(i <= tapped);
            stars[tapped]->m_Hop.Play();
        });
}
