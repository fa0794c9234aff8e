namespace Gallery;

/// <summary>Before the first roll, with cash on exactly 7.</summary>
internal sealed class DiceJackpotSample : ISample
{
    public string View => "Popups/Lobby/DiceJackpot/DiceJackpotPopup";

    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        DuzuCache.IsJackpotFirstTimeCash = DiceJackpotController.Instance.isJackpotCashTurn = true;
        view.GetComponent<DiceJackpotPopup>()!.OnPopupEnable();
    }
}
