namespace Duzu;

/// <summary>The pot: what the places of this game win.</summary>
public sealed class WinAmtInfoComponent : Component
{
    /// <summary>The first place's comes first.</summary>
    [Bound] private Label[] WinAmtRank = [];

    /// <param name="winAmount">Coins by place; null where nothing is at stake.</param>
    public void SetWinAmount(IReadOnlyDictionary<int, long>? winAmount)
    {
        Object.SetActive(winAmount?.GetValueOrDefault(1) > 0);
        for (var i = 0; i < WinAmtRank.Length; i++) WinAmtRank[i].Text = Utils.GetLocaleNumber(winAmount?.GetValueOrDefault(i + 1) ?? 0, true, false);
        // At larger tables whoever comes in second is paid, too.
        Object.Parent!.GetComponent<Looks>()!.Set("twoPrizes", winAmount?.GetValueOrDefault(2) > 0);
    }

    public void SetWinAmtTxt(string text) => WinAmtRank[0].Text = text;
}
