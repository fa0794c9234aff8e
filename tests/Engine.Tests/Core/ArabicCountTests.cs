/*
 * Checks which of the three Arabic word forms Texts.Fill picks for a number given as text.
 */
namespace Engine.Tests;

public sealed class ArabicCountTests
{
    /// <summary>
    /// Two drops the number; 1,005 goes by its last two digits, 05; 100, 102, fractions and
    /// shortened numbers take the last form without its ending.
    /// </summary>
    [Theory]
    [InlineData("2", "يومان")]
    [InlineData("3", "3 أيام")]
    [InlineData("10", "10 أيام")]
    [InlineData("11", "11 يومًا")]
    [InlineData("99", "99 يومًا")]
    [InlineData("100", "100 يوم")]
    [InlineData("102", "102 يوم")]
    [InlineData("1,005", "1,005 أيام")]
    [InlineData("2.5", "2.5 يوم")]
    [InlineData("2 M", "\u20682 M\u2069 يوم")]
    public void Words_follow_the_number_before_them(string number, string told) =>
        Assert.Equal($"بعد {told}.", Texts.Fill("بعد %NUM% [يومان|أيام|يومًا].", ("NUM", number)));
}
