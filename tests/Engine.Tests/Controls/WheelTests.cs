/*
 * Sends wheel steps to a point on the stage and checks which view moves and how far. A full step
 * is worth 160, fractions count in proportion, and pages turn one by one. Roll feeds the steps and
 * waits for the motion to end; ShowRowOnPage builds a sideways row on top of a page that scrolls
 * up and down, so that both compete for the same steps.
 */
using System.Numerics;

namespace Engine.Tests;

/// <summary>Wheels that tilt, and two fingers on a touchpad: to the right and upwards is positive.</summary>
public sealed class WheelTests : IDisposable
{
    private readonly TestStage stage_ = new();

    /// <summary>
    /// The writing direction is static and would outlive this fixture, so it is set back before the
    /// stage goes.
    /// </summary>
    public void Dispose()
    {
        Texts.RightToLeft = false;
        stage_.Dispose();
    }

    /// <summary>
    /// The steps come .02 seconds apart, as parts of one gesture, and the wait afterwards lets the
    /// scrolling settle. On the layout of ShowRowOnPage the point lies on the row as long as the
    /// page is at its top.
    /// </summary>
    private void Roll(params Vector2[] steps)
    {
        foreach (var step in steps)
        {
            stage_.Stage.Inputs.Wheel(new(0, 100), step);
            stage_.Advance(.02);
        }
        stage_.Advance(.5);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Sideways_a_row_and_pages_show_what_lies_there(bool runsLeft)
    {
        Texts.RightToLeft = runsLeft;
        // Where the text runs to the left, what comes next lies on the left, so the wheel's sign
        // flips while the offsets and page numbers expected stay the same.
        var onwards = new Vector2(runsLeft ? -1 : 1, 0);
        var view = stage_.ShowXml("""
            <scrollView name="row" component="TouchArea" horizontal="true" vertical="false" w="400" h="400"><row id="Content" at="left" h="*"><shape w="900" h="*"/></row></scrollView>
            """);
        var row = stage_.Find<ScrollView>("row");
        Roll(onwards, onwards);
        Assert.Equal(320, row.Offset.X);
        Roll(-onwards);
        Assert.Equal(160, row.Offset.X);
        // Hides the row, so that the wheel at the same point reaches the pages.
        view.SetActive(false);

        stage_.ShowXml("<bannerScrollSnap name='pages' component='PageTurner TouchArea' w='400' h='400'><shape w='400' h='400'/><shape w='400' h='400'/></bannerScrollSnap>");
        var pages = stage_.Find<BannerScrollSnap>("pages");
        Roll(onwards);
        Assert.Equal(1, pages.CurrentPage);
        Roll(-onwards);
        Assert.Equal(0, pages.CurrentPage);
    }

    private (ScrollView Page, ScrollView Row) ShowRowOnPage()
    {
        stage_.ShowXml("""
            <scrollView name="page" component="TouchArea" w="400" h="400">
              <column id="Content" at="top" w="*">
                <scrollView name="row" component="TouchArea" horizontal="true" vertical="false" w="*" h="200"><row id="Content" at="left" h="*"><shape w="2000" h="*"/></row></scrollView>
                <shape w="*" h="2000"/>
              </column>
            </scrollView>
            """);
        return (stage_.Find<ScrollView>("page"), stage_.Find<ScrollView>("row"));
    }

    /// <summary>Some systems tell of both directions at once, others of one after the other.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Fingers_that_go_not_quite_straight_move_only_what_goes_their_way(bool oneByOne)
    {
        var (page, row) = ShowRowOnPage();
        // Ten equal steps; one by one, each is split into a sideways and an upright event, which
        // makes twenty.
        Vector2[] Swipe(float x, float y) =>
            [.. Enumerable.Repeat<Vector2[]>(oneByOne ? [new(x, 0), new(0, y)] : [new(x, y)], 10).SelectMany(step => step)];
        // Upright the steps add up to 10 * .1 = 1, a full step of 160. A single sideways step is
        // worth .02 * 160 = 3.2, hence the limit of 4 for the row.
        Roll(Swipe(.02f, -.1f));
        Assert.Equal(160, page.Offset.Y, .1f);
        // The first step alone doesn't tell which way they go.
        Assert.InRange(row.Offset.X, 0, 4);
        page.Offset = row.Offset = default;
        // The sideways part now adds up to 160, and the page must not move at all.
        Roll(Swipe(.1f, -.02f));
        Assert.Equal((0, 160), (page.Offset.Y, MathF.Round(row.Offset.X)));
    }

    [Fact]
    public void A_short_swipe_sideways_moves_the_row_soon_after_the_page_went_fast()
    {
        var row = ShowRowOnPage().Row;
        // The page is at its top, so the row stays under the mouse.
        foreach (var _ in Enumerable.Range(0, 10))
        {
            stage_.Stage.Inputs.Wheel(new(0, 100), new(0, 2));
            stage_.Advance(.02);
        }
        stage_.Advance(.1);
        // All ten steps are worth 10 * .3 * 160 = 480. The lower limit of 300 lets fewer than four
        // steps of 48 be lost before the row takes over from the page.
        Roll([.. Enumerable.Repeat(new Vector2(.3f, .04f), 10)]);
        Assert.InRange(row.Offset.X, 300, 480);
    }
}
