using Duzu;
using Engine;

namespace Gallery;

internal sealed class CrossPromoSample : ISample
{
    public string View => "Popups/Lobby/CrossPromoPopupNew";

    public void Fill(SceneObject view)
    {
        CrossPromoController.Instance.Take(new()
        {
            XPromoQuests = [new() { Internal = true, QuestState = XPromoQuestState.UNCONNECTED, Rewards = new() { Cash = 15 }, TitleLoc = { ["ENGLISH"] = "One account more" }, DescriptionLoc = { ["ENGLISH"] = "Connect your partner account and collect a reward." } }],
        });
        view.GetComponent<CrossPromoPopup>()!.OnPopupEnable();
    }
}
