namespace Duzu;

/// <summary>The pot: what the places of this game win.</summary>
public sealed class WinAmtInfoComponent : Component
{
    /// <summary>The amounts that the places win, the first place's first.</summary>
    [Bound] private Label[] WinAmtRank = [];
    /// <summary>The lines of the further places.</summary>
    [Bound] private SceneObject ExtraRankLayer = null!;
    [Bound] private SceneObject DropDownButton = null!;

    /// <param name="winAmount">Coins by place; null where nothing is at stake.</param>
    public void SetWinAmount(IReadOnlyDictionary<int, long>? winAmount)
    {
        Object.SetActive(winAmount?.GetValueOrDefault(1) > 0);
        for (var i = 0; i < WinAmtRank.Length; i++) WinAmtRank[i].Text = Utils.GetShortNumber(winAmount?.GetValueOrDefault(i + 1) ?? 0);
        // Where four play, whoever comes in second is paid, too.
        var hasFurther = GameController.Instance.Game is { GameType: GameType.TYPE_4p };
        DropDownButton.SetActive(hasFurther);
        if (!hasFurther || !Object.ActiveSelf) ExtraRankLayer.SetActive(false);
    }

    private void ToggleExtraRewardInfoLayer()
    {
        TW.StatsController.CountV2("button", 1, "onWinInfoPressed");
        SoundManager.Instance.PlayClickSound();
        ExtraRankLayer.SetActive(!ExtraRankLayer.ActiveSelf);
        DropDownButton.GetComponent<Looks>()!.Set("open", ExtraRankLayer.ActiveSelf);
    }

    public void SetWinAmtTxt(string text) => WinAmtRank[0].Text = text;
}
