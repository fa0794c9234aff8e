/*
 * Opens the rules from the start popup and checks which topics they show, for single games and for
 * teams, and whether the arrow that hints at more text is right. OpenFrom runs the action that
 * shows the start popup and taps its info button; Topics then reads the texts of the page in view.
 * Expected texts are looked up by token, so the tests don't depend on their wording.
 */
namespace Duzu.Tests;

/// <summary>Reading the rules before a game.</summary>
public sealed class RulesPopupTests : LobbyWorld
{
    private void OpenFrom(ActionShowOnlineGamePopup start)
    {
        start.RunAction();
        play.Advance(1);
        Tap("RuleInfo");
    }

    /// <summary>
    /// Reads the one active page; Single throws if none or more than one is active, so a page left
    /// open behind another fails the test too.
    /// </summary>
    private string[] Topics() => [.. stage.Scenes.FindComponents<RulesPage>().Single(page => page.Object.IsActive).Object.GetComponentsInChildren<Label>()
        .Where(label => label.Object.Name == "RuleTexts").Select(label => label.Text)];

    private static string Text(string token) => LanguageManager.Instance.GetText(token);

    [Fact]
    public void Every_game_explains_its_own_rules_and_those_of_the_others()
    {
        user.userData_.RuleUI[RuleType.BOLT] = new() { state = RuleUIState.LIVE, lvl = 9 };
        OpenFrom(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        Assert.Contains(Text("RULES_CLASSIC_GOAL"), Topics());
        // It can be read about before it can be played.
        play.Tap(stage.Scenes.FindComponents<BaseRuleSelectionButton>().Last(button => button.Rule == RuleType.BOLT && button.Object.IsActive).Object);
        Assert.Contains(Text("RULES_BOLT_GOAL"), Topics());
        Tap("CloseButton");
        Assert.Contains("button/game_mode_info/online/close//", counted);
    }

    [Fact]
    public void Arrows_say_where_there_is_more_also_after_the_window_has_changed_its_shape()
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(720, 1280));
        OpenFrom(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        // End scrolls to the bottom, where no arrow may point further down. The wide window below
        // is only 900 high instead of 1280, so there is text out of sight again and the arrow must
        // return.
        play.Press(Key.End);
        play.Advance(1);
        Assert.Null(play.Find("DownArrow"));
        stage.Fit(new(1600, 900));
        play.Advance(1);
        Assert.NotNull(play.Find("DownArrow"));
    }

    [Fact]
    public void Teams_read_what_partners_do_and_leaf_to_the_rules_of_the_game()
    {
        OpenFrom(ActionShowOnlineGamePopup.Create(GameType.TYPE_2v2, TeamPartnerType.STRANGERS, RuleType.CLASSIC, 0));
        Assert.Equal([Text("RULES_2V2_GOAL"), Text("RULES_2V2_SAFE"), Text("RULES_2V2_HELP")], Topics());
        Tap("Arrow1");
        Assert.Contains(Text("RULES_CLASSIC_MOVES"), Topics());
        Tap("Arrow2");
        // Only the number is compared here: three topics, as many as on the team page at the
        // start.
        Assert.Equal(3, Topics().Length);
    }
}
