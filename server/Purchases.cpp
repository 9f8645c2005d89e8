/*
 * Records purchases of the simulated store and sums up what a player has bought. Verify enters a
 * receipt, Grant marks it as granted, and Sum counts it from then on, so the purchases table
 * carries all state between the three calls. Grant refuses a receipt that Verify has not entered
 * for the same player.
 */
#include "net/protocol/Inapp.pb.h"
#include "server/Routes.h"
#include <cmath>

// Receipts of the game's simulated store begin like this. There is no other store.
static constexpr std::string_view simulated = "sim-";

static pb::Inapp::PayResult Refuse(const char *reason)
{
    pb::Inapp::PayResult result;
    result.set_reason(reason);
    return result;
}

static pb::Inapp::PayResult Verify(World &world, const Person &who, const pb::Inapp::PayVerify &request)
{
    const std::string &receipt = request.purchase_token();
    // With its prefix of 4 characters a receipt has 20 to 200. The test for finite numbers is
    // needed besides the one for negative ones, because NaN < 0 is false.
    if(!receipt.starts_with(simulated) || receipt.size() < simulated.size() + 16 || receipt.size() > 200 ||
       !std::isfinite(request.price()) || request.price() < 0)
        return Refuse("not a receipt");
    world.db.Do("INSERT OR IGNORE INTO purchases(receipt, player, product, price, at) VALUES(?, ?, ?, ?, ?)", receipt, who.id,
                request.product_id(), double(request.price()), world.Now());
    auto row = world.db.Ask("SELECT player, product, granted FROM purchases WHERE receipt = ?", receipt);
    row.Next();
    // An earlier row for the receipt survives the insert, so a second player or another product is
    // noticed here.
    if(row.Integer(0) != who.id || row.Text(1) != request.product_id())
        return Refuse("belongs to another purchase");
    pb::Inapp::PayResult result;
    result.set_ok(true);
    result.set_order_id(request.order_id());
    result.set_granted(row.Integer(2) != 0);
    return result;
}

static pb::Inapp::PayResult Grant(World &world, const Person &who, const pb::Inapp::Grant &request)
{
    auto row = world.db.Ask("SELECT granted FROM purchases WHERE receipt = ? AND player = ?", request.purchase_token(), who.id);
    if(!row.Next())
        return Refuse("not verified");
    pb::Inapp::PayResult result;
    result.set_ok(true);
    result.set_order_id(request.order_id());
    // Tells the state before the update: false for the first grant, true for a repeated one.
    result.set_granted(row.Integer(0) != 0);
    world.db.Do("UPDATE purchases SET granted = 1 WHERE receipt = ?", request.purchase_token());
    return result;
}

static pb::Inapp::InappInfo Sum(World &world, const Person &who, const pb::Empty &)
{
    // Without granted purchases MAX gives null, which Rows reads as 0.
    auto row = world.db.Ask("SELECT TOTAL(price), COUNT(*), MAX(price), MAX(at) FROM purchases WHERE player = ? AND granted", who.id);
    row.Next();
    pb::Inapp::InappInfo info;
    info.set_total(float(row.Float(0)));
    info.set_count(int(row.Integer(1)));
    info.set_last_one_max(float(row.Float(2)));
    info.set_last_time(row.Integer(3));
    return info;
}

const Routes purchaseRoutes = {
    {"/inapp/v1/payv", Answer(Verify)},
    {"/inapp/v1/grant", Answer(Grant)},
    {"/event/inapp", Answer(Sum)},
};
