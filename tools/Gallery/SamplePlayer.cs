/*
 * Signs in one made-up player on whom the samples build. SignIn fills a user model with a name,
 * money, rules and bets, makes it the current user and saves a finished game of four players.
 * Samples call it freely, since it does its work only while somebody else, or nobody, is signed
 * in.
 */
namespace Gallery;

/// <summary>Somebody who has played a while, so that views which show the player have something to show.</summary>
internal static class SamplePlayer
{
    private const string Bets = "[[100, 2.4, 1.4], [250, 2.4, 1.4], [500, 2.4, 1.4], [1000, 2.4, 1.4], [10000, 1.9], [25000, 1.9]]";

    public static UserModel SignIn()
    {
        // Nothing is reset for a player who is already there, so values that a sample wrote into
        // the model are still found by the next one.
        if (UserController.GetCurrentUser() is { Pid: "sample" } known) return known;
        var user = new UserModel();
        (user.userData_.pid, user.userData_.name, user.userData_.sn_avatar_id) = ("sample", "Marmalade", 1);
        (user.Coins, user.Cash, user.Xp) = (1_284_500, 12_380, 1720);
        foreach (var rule in new[] { RuleType.CLASSIC, RuleType.BOLT, RuleType.RUSH, RuleType.DASH_DEATH })
        {
            user.userData_.RuleUI[rule] = new() { lvl = rule == RuleType.DASH_DEATH ? 20 : 1, state = RuleUIState.LIVE };
            foreach (var table in new[] { GameType.TYPE_1v1, GameType.TYPE_2v2, GameType.TYPE_4p, GameType.TYPE_PRIVATE })
            {
                var bets = new BetConfiguration();
                bets.Add(Records.Read<List<double[]>>(Bets).ToArray());
                // The key joins the numbers of rule and table with an underscore. Four rules with
                // four tables make sixteen entries, each with its own freshly read bets.
                user.BetConfigs[$"{(int)rule}_{(int)table}"] = bets;
            }
        }
        foreach (var shown in new[] { ExperimentNames.DUZU_2V2_BUTTON, ExperimentNames.DUZU_EVENT_HUB }) ExperimentController.Instance.AddExperiment(shown, 2);
        UserController.Instance.SetCurrentUser(user);
        new LastGame
        {
            Players =
            [
                new() { Name = "Marmalade", Colour = "red", Place = 1, IsMe = true }, new() { Name = "Clover", Colour = "green", Place = 2 },
                new() { Name = "Biscuit", Colour = "blue", Place = 3 }, new() { Name = "Pepper", Colour = "yellow" },
            ],
        }.Save();
        return user;
    }
}
