/*
 * Tests how the scene controller switches between lobby and game while the popup scene stays
 * loaded. The constructor loads the loading scene, and the tests then ask for switches, let stage
 * time pass and compare the names in Loaded. The last two tests need no switch: they call the
 * queued actions and the name packing directly.
 */
namespace Duzu.Tests;

public sealed class SceneControllerTests : ClientWorld
{
    private readonly SceneController scenes_;

    public SceneControllerTests()
    {
        // The load is asynchronous, so a frame has to pass before the controller is fetched.
        stage.Scenes.LoadAsync(SceneController.LOADING_SCENE_NAME);
        stage.Step(0);
        scenes_ = SceneController.Instance;
    }

    private string[] Loaded => [.. stage.Scenes.Loaded.Select(s => s.Name)];

    [Fact]
    public void A_switch_keeps_the_popup_scene_and_drops_the_old_one()
    {
        var lobbies = 0;
        // Registered ahead of the counting listener, so that the count rises only if a failure is
        // kept to the listener that caused it.
        scenes_.OnLobbySceneLoaded.Add(_ => throw new InvalidOperationException("a listener that fails"));
        scenes_.OnLobbySceneLoaded.Add(_ => lobbies++);
        scenes_.loadLobbyScene();
        // The lobby is the current scene as soon as it is asked for, while its loading is still
        // under way.
        Assert.True(scenes_.IsInLobby());
        Assert.False(scenes_.isCurrentSceneLoaded());
        stage.Advance(.5);
        Assert.Equal(["popupSceneLight", "LobbyScene"], Loaded);
        Assert.Equal("popupSceneLight", stage.Scenes.Active.Name);
        Assert.True(scenes_.isCurrentSceneLoaded() && scenes_.IsLastScene("LoadingScene"));
        // Asking for the lobby again while it is loaded changes nothing, and the count stays at 1.
        // With true it is loaded anew, which raises the count to 2 but leaves a single LobbyScene.
        scenes_.loadLobbyScene();
        stage.Advance(.5);
        Assert.Equal(1, lobbies);
        scenes_.loadLobbyScene(true);
        stage.Advance(.5);
        Assert.Equal(["popupSceneLight", "LobbyScene"], Loaded);
        Assert.Equal(2, lobbies);
        Assert.Contains("debug/scene_load_new/LobbyScene/load_scene/LobbyScene/async_dupl", counted);
    }

    [Fact]
    public void The_last_picture_of_a_scene_melts_into_the_next()
    {
        scenes_.loadLobbyScene();
        stage.Advance(.5);
        Assert.False(IsFading());
        // Draws a frame of the lobby for the fade to show. The SceneFade object is there 0.1 s
        // after the switch, with the new scene already loaded, and gone by 0.5 s.
        stage.Renderer.Draw(64, 114);
        scenes_.loadGameScene();
        stage.Advance(.1);
        Assert.True(scenes_.isCurrentSceneLoaded() && IsFading());
        stage.Advance(.4);
        Assert.False(IsFading());

        bool IsFading() => stage.Scenes.Permanent.Roots.Any(r => r.Name == "SceneFade");
    }

    [Fact]
    public void Two_switches_at_once_end_in_the_last()
    {
        stage.Advance(.1);
        scenes_.loadLobbyScene();
        // No frame passes between the two requests, so this one arrives while the first is
        // pending.
        scenes_.loadGameScene();
        stage.Advance(.5);
        Assert.Equal(["popupSceneLight", "Game"], Loaded);
    }

    [Fact]
    public void Without_a_main_scene_the_next_switch_unloads_nothing()
    {
        stage.Advance(.1);
        scenes_.UnloadCurrentScene();
        stage.Advance(.1);
        Assert.Equal("", scenes_.CurrentSceneName);
        scenes_.loadGameScene();
        stage.Advance(.1);
        Assert.Equal(["popupSceneLight", "Game"], Loaded);

        // Unlike above, no time passes after the unload, so the switch has to cope with one that
        // is still going on.
        scenes_.UnloadCurrentScene();
        scenes_.loadLobbyScene();
        stage.Advance(.1);
        Assert.True(scenes_.IsInLobby());
    }

    [Fact]
    public void Callbacks_of_a_scene_run_once_each_for_itself()
    {
        var calls = 0;
        scenes_.QueueActionOnSceneLoad("LobbyScene", () => throw new InvalidOperationException());
        scenes_.QueueActionOnSceneLoad("LobbyScene", () => calls++);
        scenes_.RunQueuedActions("Game");
        // The first run uses up the actions of this scene, so the second finds none. The failing
        // action comes first and must not stop the one after it.
        scenes_.RunQueuedActions("LobbyScene");
        scenes_.RunQueuedActions("LobbyScene");
        Assert.Equal(1, calls);
    }

    [Fact]
    public void Names_are_packed_into_columns()
    {
        var pieces = SceneController.Pack(["Start", "Run", new string('a', 60), "Ended"]);
        // Names are joined with an arrow while they fit into 44 characters. The 60 letters are cut
        // to 44, which leaves no room for a neighbour, so "Ended" opens the third column.
        Assert.Equal(["Start->Run", new string('a', 44), "Ended", ""], pieces[..4]);
        // Of 21 names, 20 fill a column each, more than there is room for before index 11. The
        // last name is still found there.
        Assert.Equal("last", SceneController.Pack([.. Enumerable.Repeat(new string('b', 44), 20), "last"])[11]);
    }
}
