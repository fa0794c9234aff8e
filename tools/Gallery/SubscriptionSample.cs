/*
 * Shows the subscription popup with three packs of different length. The packs go to
 * GemsDropController first, then InitV2 and OnPopupEnable run on the popup.
 */
namespace Gallery;

internal sealed class SubscriptionSample : ISample
{
    public string View => "Popups/Lobby/GemsDropSubscription/GemsDropSubscriptionPopupV2";

    public void Fill(SceneObject view)
    {
        // Whether a pack renews follows from timeLeft alone, so only "week" does. In the $$
        // strings single braces are JSON and double ones insert a value.
        static GemsDropViewData Pack(string id, double price, int total, int atOnce, int daily, long timeLeft = 0) => new()
        {
            pkgId = id, durationType = id, price = [price], totalRewardValue = total, timeLeft = timeLeft, renews = timeLeft > 0,
            grants = [new() { grantInterval = "on_purchase", reward = JSONNode.Parse($$"""{"cash": {{atOnce}}}""") },
                new() { grantInterval = "daily", reward = JSONNode.Parse($$"""{"cash": {{daily}}}""") }],
        };
        GemsDropController.Instance.OnUserLogin(new()
        {
            configs = [Pack("week", 2.99, 100, 30, 10, 250_000_000), Pack("month", 7.99, 450, 90, 12), Pack("bimonthly", 13.99, 940, 160, 13)],
        });
        view.GetComponent<GemsDropSubscriptionPopup>()!.InitV2("gallery");
        view.GetComponent<GemsDropSubscriptionPopup>()!.OnPopupEnable();
    }
}
