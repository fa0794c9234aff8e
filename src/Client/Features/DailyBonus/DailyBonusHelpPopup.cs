namespace Duzu;

/// <summary>Explains the seven days, and what comes after them: in some variants the round begins again.</summary>
public sealed class DailyBonusHelpPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label FirstLine = null!, LastLine = null!;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "DailyBonusInfo", "show");
        var isFirst = ExperimentController.Variant(ExperimentNames.DUZU_PROGRESSIVE_DAILY_BONUS) == 2;
        FirstLine.UpdateTokenAndRefresh(isFirst ? "PB_LOGIN_TOKEN" : "PB_LOGIN_TOKEN_01");
        LastLine.UpdateTokenAndRefresh(isFirst ? "PB_PROGRESS_TOKEN" : "PB_PROGRESS_TOKEN_01");
    }

    public void OnPopupDisable() => TW.StatsController.CountV2("popup", 1, "DailyBonusInfo", "hide");
}
