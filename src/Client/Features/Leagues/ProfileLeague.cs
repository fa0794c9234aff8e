/*
 * Shows a league's badge on a profile, hides it when that league has no definition, and opens the
 * rules for the same league on a press.
 */
namespace Duzu;

/// <summary>The league on a player's card. A press tells what it brings.</summary>
public sealed class ProfileLeague : Component, IProfilePart
{
    private int league_;

    public void Show(PlayerProfileModel person)
    {
        var leagues = LeagueController.Instance;
        // The player's own league comes live from the controller, at least 1.
        league_ = person.pid == UserController.GetCurrentUser()?.Pid && leagues.IsLeagueEnabled() ? Math.Max(1, leagues.MyLeague) : person.league;
        Object.SetActive(leagues.GetLeagueDef(league_) != null);
        GetComponent<Picture>()!.Art = LeagueController.BadgeOf(leagues.GetLeagueDef(league_));
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowLeagueRulesPopup.Create(true, league_).RunAction();
    }
}
