/*
 * Turns a paid order into goods, and answers a repeated request for it with the same goods without
 * granting them again. Finish looks the order id up in the orders table: a known order replays the
 * grants stored with it, a new one goes through Give, which sells the pack, grants its contents
 * and writes the row. That row is what makes a later request a repeat, and also what marks the
 * player as a payer at login.
 */
using System.Globalization;

namespace Duzu.Backend.Purchases;

/// <summary>
/// Gives each paid order once. Orders come from the test store, where nothing costs anything, and are believed; those of a
/// store that takes money would have to bear its signature.
/// </summary>
public sealed class PurchaseFeature(Database database, Features features, Grants grants, Orders orders, Receipts receipts,
    ILogger<PurchaseFeature> log) : Feature
{
    private const int LongestOrderId = 64;

    public override void Map(Routes routes) => routes.Change("/purchase/{pid}/finish", call =>
    {
        var request = call.Read<FinishPurchase>();
        var order = Records.Read<PurchaseData>(JSONNode.ParseOrNone(request.dataString));
        try { return Finish(call, request, order); }
        // The player has paid, and is told to write to us.
        catch (ApiException refusal)
        {
            // Logged with pack and order so that the purchase can be found by hand; the refusal
            // still reaches the client.
            log.LogError("{Pid} has paid for {Pack} and doesn't get it, order {Order}: {Reason}", call.Pid, order.productId, order.orderId, refusal.Message);
            throw;
        }
    });

    public override void OnLogin(ApiCall call, JSONNode user) => user["isAPayer"] = orders.Of(call.Pid).Count > 0;

    private FinishPurchaseResponse Finish(ApiCall call, FinishPurchase request, PurchaseData order)
    {
        if (order.productId.Length == 0 || order.orderId.Length is 0 or > LongestOrderId)
            throw new ApiException(ReturnCode.BadParams, $"An order id has up to {LongestOrderId} characters");
        var before = database.Query("SELECT pid, pack, granted FROM orders WHERE id = $id",
            row => (Pid: row.IsDBNull(0) ? "" : row.GetString(0), Pack: row.GetString(1), Granted: row.GetString(2)), ("$id", order.orderId));
        // The payload must name the caller, and a known order must have been stored for the same
        // player.
        if (order.developerPayload != call.Pid || before is [var known] && known.Pid != call.Pid)
            throw new ApiException(ReturnCode.Error, "The order is somebody else's");
        // A repeat goes by the pack stored with the order, not by the product that this request
        // names.
        var pack = before is [var given] ? given.Pack : PurchaseData.WithoutPrefix(order.productId);
        if (before is [var same])
        {
            // The player may not have seen it yet.
            foreach (var (key, value) in JSONNode.Parse(same.Granted).Entries) call.Granted[key] = value;
        }
        else Give(call, order, pack, request.bundle_selection);

        var result = Records.ToNode(new PurchaseResult
        {
            Receipt = receipts.Issue(call.Pid), hashCode = order.orderId, packId = pack, signature = request.signature,
            transactionID = order.orderId,
        });
        // Told for repeats as well, unlike OnOrderGiven, which comes only when the order is first
        // given. The features get the node that goes into the answer below.
        features.Tell(feature => feature.OnPurchase(call, pack, result));
        var answer = new FinishPurchaseResponse { package_id = pack, signature = request.signature, transactionId = order.orderId, Node = JSONNode.Object() };
        answer.Node["result"] = result;
        return answer;
    }

    private void Give(ApiCall call, PurchaseData order, string pack, BundleSelectionContext? chosen)
    {
        var now = ServerTime.Now;
        // A time that is unreadable, not positive or not yet past is replaced by now.
        var paidAt = long.TryParse(order.purchaseTime, CultureInfo.InvariantCulture, out var time) && time > 0 && time < now.ToUnixTimeMilliseconds()
            ? DateTimeOffset.FromUnixTimeMilliseconds(time)
            : now;
        // Null means that no feature sells the pack. This throws before anything is granted or
        // stored.
        var contents = features.Sell(new(call.Pid, pack, chosen?.SelectedItems ?? [], paidAt))
            ?? throw new ApiException(ReturnCode.Error, "There is no such pack");
        grants.Give(call, "order " + order.orderId, contents);
        features.Tell(feature => feature.OnOrderGiven(call, pack));
        // Comes after the grant because it stores call.Granted, which a repeat reads back entry by
        // entry.
        database.Execute("INSERT INTO orders (id, pid, pack, granted, at) VALUES ($id, $pid, $pack, $granted, $now)",
            ("$id", order.orderId), ("$pid", call.Pid),
            ("$pack", pack), ("$granted", call.Granted.ToString()), ("$now", ServerTime.Now.ToUnixTimeMilliseconds()));
    }
}
