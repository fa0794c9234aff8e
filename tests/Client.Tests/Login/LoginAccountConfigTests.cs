/*
 * Checks which faults make a login configuration unusable and how the rewards for linking a
 * provider are put together. The texts are parsed by the same typed reader, so the cases also show
 * which unreadable parts are tolerated.
 */
using static Duzu.TokkaraPassReward;

namespace Duzu.Tests;

public sealed class LoginAccountConfigTests
{
    private static LoginAccountConfig Read(string text) => Records.ReadTyped<LoginAccountConfig>(JSONNode.Parse(text))!;

    [Theory]
    [InlineData("""{"version":1}""", "")]
    [InlineData("""{"linkReward":null}""", "version_invalid")]
    [InlineData("""{"version":1,"providerOrder":null}""", "provider_order_null")]
    [InlineData("""{"version":1,"providerOrder":{"defaultOrder":null}}""", "provider_order_default_null")]
    [InlineData("""{"version":1,"linkReward":null}""", "link_reward_null")]
    // What can't be read in it is no reason to do without it.
    [InlineData("""{"version":1,"nudges":{"levelThreshold":null,"preLevel":{"sessions":[1]}},"providerSessionReauthTtlSeconds":{"google":"soon"}}""", "")]
    public void What_is_wrong_with_it(string text, string expected) =>
        Assert.Equal((expected == "", expected), (Read(text).IsStructurallyValid(out var reason), reason));

    /// <summary>It is kept as a file, and read from there at the next start.</summary>
    [Fact]
    public void Rewards_of_a_provider_are_merged_also_after_it_was_stored()
    {
        // Writing and reading once more shows that the nested providers and rewards survive being
        // stored.
        var config = Read(Records.WriteTyped(Read("""
            {"version":1,"linkReward":{"providers":{"google":{"rewardIds":[1,2,9]},"apple":{"rewardIds":[9]}},"allRewards":{"1":{"coins":100},"2":{"coins":50,"cash":3}}}}
            """)));
        var rewards = LoginAccountRewardResolver.ResolveProviderRewards(config, "google")!;
        // Id 9 isn't among allRewards and is skipped, while equal types are added up: 100 + 50
        // coins make 150. Apple has nothing but id 9 and so gets null, as does "Google", because
        // the provider's name is matched by case.
        Assert.Equal([(RewardType.cash, 3), (RewardType.coins, 150)], rewards.Select(reward => (reward.type, reward.point)).Order());
        Assert.Null(LoginAccountRewardResolver.ResolveProviderRewards(config, "apple"));
        Assert.Null(LoginAccountRewardResolver.ResolveProviderRewards(config, "Google"));
    }
}
