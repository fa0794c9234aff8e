/*
 * Fills the cup lobby with four cups to choose from and one the player is already in. Cup derives
 * the times of a cup from its opening, and Fill hands everything to the popup in a single Take,
 * with no controller between.
 */
namespace Gallery;

/// <summary>The player is in the semi-final of one cup, and others are coming up.</summary>
internal sealed class TournamentSample : ISample
{
    private const long Minute = 60_000;
    /// <summary>
    /// The eight names match the places of a cup and the numbers 0 to 7 in the matches.
    /// </summary>
    private static readonly string[] names_ = ["Marmalade", "Crumb", "Pepper", "Mochi", "Puddle", "Clover", "Biscuit", "Saffron"];

    public string View => "Popups/Zederu/ZederuLobbyPopup";

    /// <summary>
    /// Times are given in minutes from now and turned into milliseconds; negative ones have passed.
    /// Check-in follows the opening by 180 minutes and the start by 190: -131 gives check-in in 49
    /// minutes and the start in 59.
    /// </summary>
    private static TournamentCup Cup(string name, string die, long price, long prize, long opensIn) => new()
    {
        id = name, name = name, picture = $"die-{die}-corner", price = price, prize = prize, opensIn = opensIn * Minute, checkInIn = (opensIn + 180) * Minute,
        startsIn = (opensIn + 190) * Minute, places = 8,
    };

    public void Fill(SceneObject view)
    {
        // Takes the place of the first player's id, so number 0 in the matches is the signed-in
        // player. The second round pairs the winners of the first, 0 with 2 and 5 with 7, and has
        // no winners yet.
        var me = SamplePlayer.SignIn().Pid;
        view.GetComponent<ZederuLobbyPopup>()!.Take(new()
        {
            cups =
            [
                Cup("Frost cup", "ice", 500, 20000, -131), Cup("Mouse cup", "cheese", 200, 8000, -5),
                Cup("Royal cup", "royal", 2000, 90000, 90), Cup("Star cup", "cosmos", 1000, 60000, 3000),
            ],
            mine = new()
            {
                cup = Cup("Lantern cup", "lantern", 2000, 50000, -200), state = ZederuUserMatchState.MATCH_CHECK_IN_OPEN, left = 272_000,
                players = [.. names_.Select((name, i) => new TournamentPlayer { pid = i == 0 ? me : $"{i}", name = name, avatar = i + 1 })],
                matches = [new() { round = 1, one = 0, other = 1, winner = 0 }, new() { round = 1, one = 2, other = 3, winner = 2 },
                    new() { round = 1, one = 4, other = 5, winner = 5 }, new() { round = 1, one = 6, other = 7, winner = 7 },
                    new() { round = 2, one = 0, other = 2 }, new() { round = 2, one = 5, other = 7 }],
            },
        });
    }
}
