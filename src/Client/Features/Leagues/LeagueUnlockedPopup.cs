namespace Duzu;

/// <summary>Leagues open for the player.</summary>
public sealed class LeagueUnlockedPopup : PopupBase
{
    private void OnOkayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeagueUnlockedPopup", "onOkPressed");
        Hide();
        LobbyEntries.Leagues.Press();
    }
}

/// <summary>Once, when the player has reached the level.</summary>
public sealed class LeaguesRankingPointFTUEAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.LEAGUES_UNLOCKED_POPUP;
    public int GetPriority() => 400;
    public bool CanShow() => DuzuCache.CanShowRankingPointFTUE && LeagueController.Instance.Stage is LeagueStage.Unplaced or LeagueStage.Running;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (shown) DuzuCache.CanShowRankingPointFTUE = false;
    }
}
