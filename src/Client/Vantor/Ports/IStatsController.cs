/*
 * Lets the library report counts, each classified by five text levels from kingdom to genus.
 */
namespace Vantor.ExposedInterface;

/// <summary>How the live-ops library counts.</summary>
public interface IStatsController
{
    void CountV2(string counter, int count, string kingdom, string phylum, string classs, string family, string genus, bool dispatchImmediate, bool ignoreOptions);
}
