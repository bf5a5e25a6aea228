using Google.Protobuf;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>What every feature of the server keeps to.</summary>
public sealed class FeaturesTest
{
    public FeaturesTest() => World.Load(ContentFolder.Path);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_only_looks_changes_nothing_and_what_was_due_has_happened(bool hasEverything)
    {
        var player = new Player(1, World.NewPlayer());
        if (hasEverything)
        {
            Furnished.Stages(player, 2);
            Furnished.Street(player, 10);
        }
        Feature.HappenDue(player);
        Assert.False(Feature.HappenDue(player));
        List<string> writers = [];
        foreach (int id in MessageTypes.Ids.Where(PlayerConnection.IsQuestion))
        {
            try
            {
                // The first look may find what is drawn once a day.
                Feature.Answer(player, id, []);
                var before = player.Record().Clone();
                Feature.Answer(player, id, []);
                if (!player.Record().Equals(before))
                {
                    writers.Add(MessageTypes.RequestOf(id)!.Name);
                }
            }
            catch (Refused)
            {
                // Whoever is refused has changed nothing either.
            }
        }
        Assert.Empty(writers);
    }
}
