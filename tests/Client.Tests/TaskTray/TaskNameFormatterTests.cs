/*
 * Checks how a task's name reaches the screen, in two steps. GetLocalizedName looks up a text and
 * fills in its quantity and bet; UpdateTextAndRefresh then turns a name into a label's markup,
 * with a coin sprite and a Latin font around some of the numbers. The language is shared state in
 * LanguageManager, so each test sets it first.
 */
namespace Duzu.Tests;

public sealed class TaskNameFormatterTests : ClientWorld
{
    private const string Open = "<font=\"Latin/LATIN\"><material=\"Latin/Materials/LATIN_DEFAULT_SDF\">", Close = "</material></font>",
        Coin = "<sprite name=\"coin\">";

    /// <summary>
    /// The font tags depend on the language: English leaves "3" bare but wraps "2v2", while Arabic
    /// wraps "3" and leaves the coin and its amount bare.
    /// </summary>
    [Theory]
    [InlineData(Languages.ENGLISH, "Win 3 games · {coinIcon}5K+", $"Win 3 games · {Open}{Coin}\u202f5K+{Close}")]
    [InlineData(Languages.ENGLISH, "Win 2v2 for {coinIcon}", $"Win {Open}2v2{Close} for {Coin}")]
    [InlineData(Languages.HINDI, "3 खेल जीतें · {coinIcon}1.5K+", $"{Open}3{Close} खेल जीतें · {Open}{Coin}\u202f1.5K+{Close}")]
    [InlineData(Languages.HINDI, "एक गेम जीतें · {coinIcon}1,000+", $"एक गेम जीतें · {Open}{Coin}\u202f1,000+{Close}")]
    [InlineData(Languages.HINDI, "{coinIcon}1,000+ पर 1 गेम जीतें", $"{Open}{Coin}\u202f1,000+{Close} पर {Open}1{Close} गेम जीतें")]
    [InlineData(Languages.HINDI, "2v2 खेल जीतें", $"{Open}2v2{Close} खेल जीतें")]
    [InlineData(Languages.ARABIC, "اربح 3 · {coinIcon}5K+", $"اربح {Open}3{Close} · {Coin}5K+")]
    public void Numbers_read_as_numbers_in_every_script(Languages language, string name, string shown)
    {
        LanguageManager.Instance.ChangeLanguage(language);
        var label = Views.Read("<text/>").GetComponent<Label>()!;
        TaskNameFormatter.UpdateTextAndRefresh(label, name);
        Assert.Equal(shown, label.Text);
    }

    [Fact]
    public void The_least_bet_stands_in_the_name()
    {
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        LanguageManager.AddDynamicText(Languages.ENGLISH, "TASK_OF_TEST", "Win %quantity% at {coinIcon}{betAmount}");
        // A bet of 5000 becomes "5K+", a bet of 0 leaves {betAmount} standing, and {coinIcon}
        // stays for the label step.
        Assert.Equal(["Win 3 at {coinIcon}5K+", "Win 3 at {coinIcon}{betAmount}"],
            new[] { 5000, 0 }.Select(bet => TaskNameFormatter.GetLocalizedName("TASK_OF_TEST", new Dictionary<string, string> { ["quantity"] = "3" }, bet)));
    }
}
