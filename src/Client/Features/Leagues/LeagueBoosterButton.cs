/*
 * Shows the league booster's state as it is when Refresh is called, and opens its preview on a
 * press.
 */
namespace Duzu;

/// <summary>Leads to the booster for league points. While one runs it says how much it brings, and for how long.</summary>
public sealed class LeagueBoosterButton : Component
{
    [Bound] private Label Factor = null!, Time = null!;

    private static BoosterController Boosters => BoosterController.Instance;

    public void Refresh()
    {
        Object.SetActive(Boosters.CanShowBooster && Boosters.isBoosterAvailable(BoosterType.LeagueBooster) && LeagueController.Instance.IsLeagueEnabled());
        // The cast drops fractions, so with 0.8 seconds left the booster no longer counts as
        // running.
        var left = (long)Boosters.GetCurrentTimeLeft(BoosterType.LeagueBooster).TotalSeconds;
        GetComponent<Looks>()!.Set("running", left > 0);
        Factor.Text = $"×{Boosters.GetRewardValue(BoosterType.LeagueBooster)}";
        // While it runs the label shows the time left, otherwise the balance against the maximum,
        // such as 2/5.
        Time.Text = left > 0
            ? Utils.FormatOneTime(left)
            : $"{Boosters.GetCurrentBalance(BoosterType.LeagueBooster)}/{Boosters.GetMaxCount(BoosterType.LeagueBooster)}";
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowBoosterPreviewPopup.Create(BoosterType.LeagueBooster).RunAction();
    }
}
