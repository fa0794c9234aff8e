/*
 * Checks how long a component goes on hearing news it has followed: from OnCreated until it is
 * destroyed, from OnEnabled until it is disabled.
 */
namespace Engine.Tests;

public sealed class NewsTests
{
    private static readonly News<string> news_ = new();

    private sealed class Reader : Component
    {
        public string Heard = "";
        protected override void OnCreated() => Follow(news_, told => Heard += $"created:{told} ");
        protected override void OnEnabled()
        {
            // Both calls pass equal delegates, since Hear is the same method on the same object.
            Follow(news_, Hear);
            // Whoever asks twice hears it once.
            Follow(news_, Hear);
        }
        private void Hear(string told) => Heard += $"enabled:{told} ";
    }

    [Fact]
    public void A_component_hears_news_as_long_as_the_hook_holds_in_which_it_followed_them()
    {
        using var stage = new TestStage();
        var paper = new SceneObject("paper");
        var reader = paper.AddComponent<Reader>();
        news_.Tell("a");
        // While the paper is off, b reaches just the follower from OnCreated. Switching it on runs
        // OnEnabled again, which follows anew for c.
        paper.SetActive(false);
        news_.Tell("b");
        paper.SetActive(true);
        news_.Tell("c");
        reader.DestroyNow();
        news_.Tell("d");
        Assert.Equal("created:a enabled:a created:b created:c enabled:c ", reader.Heard);
    }
}
