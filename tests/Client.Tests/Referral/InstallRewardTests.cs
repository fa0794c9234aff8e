/*
 * Runs the lobby's load action with install data for a campaign. An unknown campaign leaves the
 * coins alone, "winter" adds its 70 with a text, and a second "winter" adds nothing.
 */
namespace Duzu.Tests;

public sealed class InstallRewardTests : OnlineLobby
{
    [Fact]
    public void What_a_campaign_has_promised_comes_once()
    {
        SetContent("installs", """{ "days": 2, "campaigns": { "winter": { "coins": 70, "assets": { "reward": { "dice": { "id": ["13"] } } } } } }""");
        long Coins() => Service<PlayerStore>().Find(Player.Pid)!.Coins;
        var coins = Coins();
        // The return of ConversionData to null is the sign that the action has used it up, so
        // coins are compared after that.
        void Come(string campaign)
        {
            ApplicationController.Instance.ConversionData = new Dictionary<string, string> { ["campaign"] = campaign };
            ActionOnPlayerLoaded.Create().RunAction();
            Await(() => ApplicationController.Instance.ConversionData == null);
        }
        Come("unknown");
        play.Advance(1);
        Assert.Equal(coins, Coins());
        Come("winter");
        Await(() => play.Texts.Contains("Here is what you were promised. Have fun!"));
        Assert.Equal(coins + 70, Coins());
        PopupController.Instance.HideAllActivePopups();
        play.Advance(3);
        Come("winter");
        play.Advance(2);
        Assert.Equal(coins + 70, Coins());
    }
}
