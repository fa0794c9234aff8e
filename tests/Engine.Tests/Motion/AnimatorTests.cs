/*
 * Plays small clips on a scene object and checks states, poses and the events they report. The
 * constructor builds a root with a child "Card", gives the root's Animator three clips and the
 * changes between them, and only then activates it, so that it starts with everything in place.
 * Tests steer it by flags, triggers or Play, and the stage supplies the time. What Happened and
 * Finished report is gathered in one log, so their order can be checked too.
 */
using System.Xml.Linq;
using SkiaSharp;

namespace Engine.Tests;

public sealed class AnimatorTests : IDisposable
{
    private readonly Stage stage_ = new();
    private readonly List<string> log_ = [];
    private readonly SceneObject root_ = new("root"), card_;
    private readonly Animator animator_;

    public AnimatorTests()
    {
        card_ = new("Card", root_);
        card_.AddComponent<Shape>();
        animator_ = new SceneObject("off").AddComponent<Animator>();
        // Hidden while it is being furnished: the animator begins when its object is shown, and by
        // then the clips, changes and listeners have to be there.
        root_.SetActive(false);
        animator_ = root_.AddComponent<Animator>();
        foreach (var text in new[]
        {
            """<clip name="Idle" length="1" loop="true"><track of="Card" rotation="0:0 .5:10 1:0"/><event at=".5" name="swing"/></clip>""",
            """<clip name="Open" length=".5"><track of="Card" scale="0:1 .5:2" color="0:#000000 .5:#FFFFFF"/><event at=".5" name="wide"/></clip>""",
            """<clip name="Away" length=".5"><track of="Card" active="0:1 .5:0"/></clip>""",
        }) animator_.Clips.Add(Clip.Parse(XElement.Parse(text)));
        // Each entry names a state, the one that follows and the condition. An exclamation mark
        // turns a flag round, so "!open" leads back once the flag is off.
        animator_.Changes.AddRange([new("Idle", "Open", "open"), new("Open", "Idle", "!open"), new("", "Away", "hide")]);
        animator_.Happened += log_.Add;
        animator_.Finished += name => log_.Add("end " + name);
        root_.SetActive(true);
    }

    public void Dispose() => stage_.Dispose();

    [Fact]
    public void States_follow_flags_and_triggers()
    {
        stage_.Advance(1.75);
        // Time is not wrapped by the loop, but the pose is: 1.75 stands at .75 of the second
        // round, halfway from 10 back to 0. The swing at .5 has passed twice by now.
        Assert.Equal(("Idle", 1.75f, 5f), (animator_.State, MathF.Round(animator_.Time, 3), MathF.Round(card_.Frame.Rotation, 2)));
        animator_.SetFlag("open", true);
        // A short stretch in which the flag is noticed and the state changes, so that the next .25
        // falls about halfway through Open.
        stage_.Advance(.02);
        stage_.Advance(.25);
        Assert.Equal("Open", animator_.State);
        Assert.Equal(1.5, card_.Frame.Scale.X, .1);
        stage_.Advance(1);
        Assert.Equal((2, SKColors.White, false), (card_.Frame.Scale.X, card_.GetComponent<Shape>()!.Color, animator_.IsPlaying));
        animator_.SetTrigger("hide");
        // The card is switched off at .5 and not gradually, so it is still there after .3 and gone
        // after .6.
        stage_.Advance(.3);
        Assert.True(card_.ActiveSelf);
        stage_.Advance(.3);
        Assert.False(card_.ActiveSelf);
        // Idle loops and therefore reports no end, while Open and Away each report one.
        Assert.Equal(["swing", "swing", "wide", "end Open", "end Away"], log_);
    }

    [Fact]
    public void A_state_can_be_entered_anywhere_and_everything_put_back()
    {
        Assert.True(animator_.Play("Open", .5f));
        Assert.False(animator_.Play("Nowhere"));
        // The second argument of Play is a share of the length, not seconds: half of .5 is .25,
        // where the scale is 1.5. The pose is there without any step of the stage.
        Assert.Equal(1.5f, card_.Frame.Scale.X);
        animator_.Rebind();
        // Idle has no track for the scale, so the 1 can come only from putting back what Open had
        // changed.
        Assert.Equal(("Idle", 1f), (animator_.State, card_.Frame.Scale.X));
    }

    [Fact]
    public void Shown_again_it_begins_anew()
    {
        animator_.Play("Open");
        stage_.Advance(1);
        root_.SetActive(false);
        root_.SetActive(true);
        Assert.Equal(("Idle", 0f), (animator_.State, animator_.Time));
    }

    [Fact]
    public void A_copy_moves_its_own_parts()
    {
        var view = Views.Read("<object component='Animator'><shape name='Card'/><clip name='Idle' length='1'><track of='Card' rotation='0:0 1:0'/></clip>"
            + "<clip name='Open' length='.5'><track of='Card' scale='0:1 .5:2'/></clip></object>");
        view.MoveTo(stage_.Scenes.Active);
        var copy = view.Copy();
        // Both views have a child "Card". The copy's track must find the one beneath the copy, so
        // the first view keeps its scale of 1.
        copy.GetComponent<Animator>()!.Play("Open", 1);
        stage_.Step(.01);
        Assert.Equal((1, 2), (view.Children[0].Frame.Scale.X, copy.Children[0].Frame.Scale.X));
    }

    /// <summary>
    /// In turn: a property that doesn't exist, times that run backwards, a key without a time, and
    /// a clip without a name.
    /// </summary>
    [Theory]
    [InlineData("""<clip name="a"><track wobble="0:1 1:2"/></clip>""")]
    [InlineData("""<clip name="a"><track x="1:1 0:2"/></clip>""")]
    [InlineData("""<clip name="a"><track x="12"/></clip>""")]
    [InlineData("""<clip><track x="0:1 1:1"/></clip>""")]
    public void Mistakes_in_a_clip_are_named(string text) => Assert.Throws<FormatException>(() => Clip.Parse(XElement.Parse(text)));
}
