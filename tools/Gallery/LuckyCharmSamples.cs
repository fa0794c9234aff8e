/*
 * Two lucky charm popups: one reads a state handed to the shared controller beforehand, the other
 * gets its values through Init.
 */
namespace Gallery;

internal sealed class CharmsLeft : ISample
{
    public string View => "Popups/Game/LuckyCharm/LuckyCharmInGamePopup";

    public void Fill(SceneObject view)
    {
        // Passes the state with the type of the room join packet, before the popup is enabled.
        LuckyCharmController.Instance.HandleServerFeatureData(Records.ToNode(new LuckyCharmState { luckCounter = 2, price = 9 }), typeof(RoomJoinAckPacket));
        view.GetComponent<LuckyCharmInGamePopup>()!.OnPopupEnable();
    }
}

internal sealed class CharmAtWork : ISample
{
    public string View => "Popups/Game/LuckyCharm/LuckyCharmInGameGratificationPopup";

    public void Fill(SceneObject view)
    {
        var popup = view.GetComponent<LuckyCharmInGameGratificationPopup>()!;
        // Has to come before OnPopupEnable; the view's own frame serves for both frame arguments.
        popup.Init(true, LuckyCharmConsumptionType.OncePerGame, view.Frame, view.Frame);
        popup.OnPopupEnable();
    }
}
