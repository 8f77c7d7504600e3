#pragma once

/// What time brings to the player.
namespace game::PlayerTime {

/// Each step of the simulation.
void Update(int add = 0);
// When one begins (Calendar.cpp); where several do: week, hour, year, month.
void Update_hour();
void Update_week();
void Update_month();
void Update_year();

// Whether it is due
bool ChAnnualReport();
bool Ch_AnnualSales();
bool Ch_seasonRanking();
bool Ch_ClerkShiftStart();
bool Ch_ClerkSalary();
bool Ch_AreaShareMoney();

}  // namespace game::PlayerTime
