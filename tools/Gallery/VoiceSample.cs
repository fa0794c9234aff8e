/*
 * Shows the voice pack store and the rematch popup. Both call VoiceStoreSample.Offer before
 * opening, which turns the experiment on and gives AVController the packs and a balance of games,
 * one for the store and none for the rematch.
 */
namespace Gallery;

internal sealed class VoiceStoreSample : ISample
{
    public string View => "Popups/Lobby/voicePackStorePopup";

    internal static void Offer(int games)
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.VOICE_CHAT, 2);
        // The first number is the price and the rest are days, so Pack("cash", 3) costs 3, has the
        // id "cash3" and an empty list of days.
        static VoicePack Pack(string kind, double price, params List<float> days) => new()
        {
            PkgId = $"{kind}{price}", purchaseInfo = new() { purchaseWith = kind, amount = [price] }, days = days,
        };
        AVController.Instance.SetVoiceChatInfo(new()
        {
            balance = new() { voice_game = games },
            VoicePacks = [Pack("money", .99, 7), Pack("money", 2.99, 30, 45), Pack("money", 9.99, 180), Pack("cash", 3), Pack("ads", 1)],
        });
    }

    public void Fill(SceneObject view)
    {
        Offer(games: 1);
        view.GetComponent<VoicePackStorePopup>()!.OnPopupEnable();
    }
}

internal sealed class VoiceRematchSample : ISample
{
    public string View => "Popups/Game/VoiceRematchPopup";

    public void Fill(SceneObject view)
    {
        VoiceStoreSample.Offer(games: 0);
        view.GetComponent<VoiceRematchPopup>()!.Initialize(_ => { });
    }
}
