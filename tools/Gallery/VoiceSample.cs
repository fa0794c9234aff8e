using Duzu;
using Engine;

namespace Gallery;

internal sealed class VoiceStoreSample : ISample
{
    public string View => "Popups/Lobby/VoicePackStorePopup";

    public void Fill(SceneObject view)
    {
        AVController.Instance.SetVoiceChatInfo(new() { games = 1, cash = 3, packs = [new() { pkgId = "a", price = .99, days = 7 }, new() { pkgId = "b", price = 2.99, days = 45, usualDays = 30 }, new() { pkgId = "c", price = 9.99, days = 180 }] });
        view.GetComponent<VoicePackStorePopup>()!.OnPopupEnable();
    }
}
