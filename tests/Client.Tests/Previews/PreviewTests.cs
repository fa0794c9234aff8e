/*
 * Checks the previews of things that can be owned or won: the popup with arrows, keys and swipes,
 * the sequence through a list of rewards, and the component that plays a single item. The popup
 * tests open it through its action, let time pass and compare the name or the parts on display.
 * The component tests create the widget themselves and follow its callback, its die and its button
 * over time. Nothing moves between two calls to Advance, so the seconds given there decide which
 * phase of a preview is seen.
 */
namespace Duzu.Tests;

public sealed partial class PreviewTests : LobbyWorld
{
    [Theory]
    [InlineData(InventoryCardType.DICE, "22", "Royal")]
    [InlineData(InventoryCardType.PAWN, "12", "Knight")]
    [InlineData(InventoryCardType.BOARD, "8", "Big top")]
    public void A_thing_plays_over_and_over_and_the_arrow_key_leads_to_the_next(InventoryCardType type, string id, string name)
    {
        ActionShowAssetPreviewPopup.Create(type, id).RunAction();
        // Nine seconds have to pass without the popup going on to another thing by itself.
        play.Advance(9);
        Assert.Equal(name, play.Text("assetsName"));
        play.Press(Key.Right);
        play.Advance(2);
        Assert.NotEqual(name, play.Text("assetsName"));
        Tap("CloseButton");
        play.Advance(1);
        Assert.False(IsShown(POPUPS.ASSET_PREVIEW_POPUP));
    }

    /// <summary>
    /// In Arabic the direction is mirrored: the left key and a swipe to the right do what the right
    /// key and a swipe to the left do in English.
    /// </summary>
    [Theory, InlineData(Languages.ENGLISH, Key.Right, -400), InlineData(Languages.ARABIC, Key.Left, 400)]
    public void Keys_and_swipes_lead_where_the_arrow_beside_them_does(Languages language, Key key, float swipe)
    {
        LanguageManager.Instance.ChangeLanguage(language);
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, "22").RunAction();
        play.Advance(1);
        Tap("RightArrow");
        // What the arrow leads to is the measure for the key and the swipe, so no name has to be
        // written here.
        var next = play.Text("assetsName");
        foreach (var go in new Action[] { () => play.Press(key), () => play.Drag("Large", new(swipe, 0)) })
        {
            // Goes back to the first thing before each way is tried, so that both start from the
            // same place.
            Tap("LeftArrow");
            go();
            play.Advance(1);
            Assert.Equal(next, play.Text("assetsName"));
        }
        // What lies behind a message hears no keys.
        ActionShowGenericPopup.Create("OKAY_TOKEN", "OKAY_TOKEN").RunAction();
        play.Advance(1);
        play.Press(key);
        // The key that led on a moment ago must now change nothing, since the message has it.
        Assert.Equal(next, play.Text("assetsName"));
    }

    [Fact]
    public void A_pawn_captures_when_the_player_wants_to_see_it_and_stands_there_again()
    {
        ActionShowAssetPreviewPopup.Create(InventoryCardType.PAWN, "12").RunAction();
        play.Advance(2);
        Assert.Null(play.Find("gameScenePreview"));
        Tap("previewBtn");
        play.Advance(1);
        // The scene takes the place of the still picture, so just one of them may exist at a time.
        Assert.Equal((true, null), (play.Find("gameScenePreview") != null, play.Find("staticPreview")));
        play.Advance(6);
        // The capture is over by now and the still picture has returned without another tap.
        Assert.Equal((true, null), (play.Find("staticPreview") != null, play.Find("gameScenePreview")));
    }

    [Fact]
    public void From_one_reward_of_a_list_the_arrows_lead_to_the_next_whatever_it_is()
    {
        TokkaraPassReward[] rewards =
        [
            new(TokkaraPassReward.RewardType.CHEST_QUEUE, "", 1), new(TokkaraPassReward.RewardType.coins, 50),
            new(TokkaraPassReward.RewardType.GOLDPASS_DISCOUNT, "", 20),
        ];
        // Coins have no preview of their own, so a sequence can't start at them.
        Assert.False(RewardPreviewHandler.TryShowPreviewSequence(rewards, 1));
        // Starts at the first reward. As the coins are passed over, one step to the right leads
        // from index 0 to index 2.
        Assert.True(RewardPreviewHandler.TryShowPreviewSequence(rewards, 0));
        play.Advance(1);
        // At the first thing there is no arrow back, and at the last one below there is none
        // onward.
        Assert.Equal(("+1", null), (play.Text("rewardAmt"), play.Find("LeftArrow")));
        Tap("RightArrow");
        play.Advance(1);
        // The sign before the 20 is a true minus and not a hyphen, so the text must be compared
        // with that character.
        Assert.Equal(("−20%", null), (play.Text("rewardAmt"), play.Find("RightArrow")));
        Tap("CloseButton");
        play.Advance(1);
        Assert.False(IsShown(POPUPS.STORE_ASSET_PREVIEW_POPUP));
    }

    /// <summary>Bundles show what was chosen one after the other.</summary>
    [Theory]
    [InlineData("dice", "22")]
    [InlineData("pawn", "12")]
    [InlineData("emojiPack", "emoji_pack_2")]
    [InlineData("chest", "GOLD")]
    public void Who_waits_is_told_once_when_a_thing_has_been_seen_and_not_of_what_gave_way_to_it(string type, string id)
    {
        var preview = Views.Create("Widgets/ItemPreview", play.Find("inventory")!.Parent!.Parent!).GetComponent<ItemPreviewComponent>()!;
        var seen = new List<string>();
        // Gives way to the next call before any time passes. Its callback must stay silent then
        // and later, so "frame" never gets into the list.
        preview.Play(new("frame", "6"), () => seen.Add("frame"));
        preview.Play(new(type, id, StaticSprite: "Art/chest"), () => seen.Add(type));
        Assert.Empty(seen);
        play.Advance(30);
        // The thing may play many times in 30 seconds, but its callback comes once.
        Assert.Equal([type], seen);
        preview.Play(new(type, id, StaticSprite: "Art/chest"), () => seen.Add("hidden"));
        // Hiding the preview drops whoever waits, so "hidden" isn't added however much time
        // passes.
        preview.Object.SetActive(false);
        play.Advance(30);
        Assert.Equal([type], seen);
        // There is nothing to see of this one.
        preview.Object.SetActive(true);
        preview.Play(new("albumCardPack", "nosuch"), () => seen.Add("nothing"));
        // Even with nothing to show, the callback doesn't run inside Play. It comes shortly after,
        // so a caller can finish its own step first.
        Assert.Equal([type], seen);
        play.Advance(.2);
        Assert.Equal([type, "nothing"], seen);
    }

    [Fact]
    public void Who_has_gone_finds_the_die_at_rest_with_its_button()
    {
        var preview = Views.Create("Widgets/ItemPreview", play.Find("inventory")!.Parent!.Parent!).GetComponent<ItemPreviewComponent>()!;
        preview.Play(new("dice", "22"));
        play.Advance(9);
        // While the die still plays by itself there is no button to start it.
        Assert.Null(play.Find("previewDiceAnimationButton"));
        play.Advance(40);
        Assert.NotNull(play.Find("previewDiceAnimationButton"));
        var die = play.Find("Body")!.GetComponent<Cube>()!;
        // Kept as the measure: nine more seconds must not change it, and a tap on the button must.
        var rest = die.Rotation;
        play.Advance(9);
        Assert.Equal(rest, die.Rotation);
        Tap("previewDiceAnimationButton");
        // Short enough to catch the die in motion, before it can come to rest again.
        play.Advance(1.2);
        Assert.NotEqual(rest, die.Rotation);
    }

    [Fact]
    public void What_a_skin_does_is_gone_when_it_has_been_seen()
    {
        var table = new SceneObject("Table");
        // The result tells whether there is an effect to play: this skin has one, and the next has
        // none.
        Assert.True(SkinEffect.Play("die-volcano", table));
        Assert.False(SkinEffect.Play("die-log", table));
        play.Advance(2);
        // The effect hangs its objects under the table while it plays and has to take all of them
        // away again.
        Assert.Empty(table.Children);
    }
}
