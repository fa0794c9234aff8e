using Duzu;
using Engine;

namespace Gallery;

internal sealed class SubscriptionSample : ISample
{
    public string View => "Popups/Lobby/GemsDropSubscriptionPopup";

    public void Fill(SceneObject view)
    {
        const long day = 86_400_000;
        GemsDropController.Instance.Take(new()
        {
            configs =
            [
                new() { pkgId = "week", price = 2.99, days = 7, atOnce = 30, daily = 10, timeLeft = 3 * day, renews = true },
                new() { pkgId = "month", price = 7.99, days = 30, atOnce = 90, daily = 12 },
                new() { pkgId = "two months", price = 13.99, days = 60, atOnce = 160, daily = 13 },
            ],
        });
        view.GetComponent<GemsDropSubscriptionPopup>()!.Choose("month");
        view.GetComponent<GemsDropSubscriptionPopup>()!.OnPopupEnable();
    }
}
