/*
 * Checks that FrameRateController has every frame drawn while a tween or a scroll view moves, and
 * goes back to a longer interval soon after.
 */
using System.Numerics;
using tokkara.OnDemandRender;

namespace Duzu.Tests;

public sealed class FrameRateTests : ClientWorld
{
    /// <summary>Lets time pass, and returns how many frames each picture stays after that.</summary>
    private int After(double seconds)
    {
        stage.Advance(seconds);
        return Application.DrawInterval;
    }

    [Fact]
    public void Pictures_are_drawn_as_often_as_something_moves()
    {
        _ = FrameRateController.Instance;
        stage.Scenes.LoadAsync(SceneController.GAME_SCENE_NAME);
        stage.Step(0);
        SceneController.Instance.loadGameScene();
        stage.Advance(3);
        // Adding 1 keeps a display of 59 Hz at (59 + 1) / 30 = 2, where plain integer division
        // would give 1.
        var idle = ((int)MathF.Round(Application.RefreshRate) + 1) / 30;
        Assert.Equal(idle, After(.1));

        Tween.Number(0, 1, .2f, (float _) => { }).Target(stage);
        // The tween ends at .2 seconds, yet the interval is still 1 at .4 and idle again at .7.
        Assert.Equal([1, 1, idle], [After(.1), After(.3), After(.3)]);

        var list = Views.Read("""<object w="100" h="100"><object id="Content" w="100" h="900"/></object>""");
        list.MoveTo(stage.Scenes.Active);
        var view = list.AddComponent<ScrollView>();
        view.Content = list.Find("Content")!.Frame;
        After(2);
        view.Offset = new Vector2(0, 50);
        Assert.Equal([1, 1, idle], [After(.1), After(.8), After(.3)]);
    }
}
