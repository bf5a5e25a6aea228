using Google.Protobuf;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>A test that asks the server as a new player does, without a connection in between.</summary>
public abstract class PlayerTest
{
    // What the server knows besides the record, such as adverts that somebody has seen, belongs to one test.
    private static int s_LastId;

    private protected readonly Player m_Player;

    private protected PlayerTest(int level = 1)
    {
        TestTime.Begin();
        World.Load(ContentFolder.Path);
        m_Player = new Player(Interlocked.Increment(ref s_LastId), World.NewPlayer()) { Data = { Level = level } };
    }

    /// <summary>Takes away everything that stands on the island.</summary>
    private protected void ClearIsland()
    {
        foreach (var item in m_Player.Island.Items.ToArray())
        {
            m_Player.Island.Remove(item);
        }
    }

    private protected IMessage Ask(IMessage request) => Feature.Answer(m_Player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());

    private protected TReply Ask<TReply>(IMessage request) where TReply : IMessage => (TReply)Ask(request);

    private protected void Refuses(IMessage request) => Assert.Throws<Refused>(() => Ask(request));
}
