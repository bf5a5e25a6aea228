/*
 * Checks the life of entities: loading in a later frame, reuse of hidden ones, attachment and
 * failed templates. Thing writes down each callback it gets, so a test can compare the whole order
 * of calls with what it expects. Entities are asked for by negative ids under the group that the
 * constructor adds.
 */
namespace Vantry.Tests.Engine;

public sealed class EntitiesTest : EngineTest
{
    private readonly EntityComponent m_Entities;

    public EntitiesTest()
    {
        m_Entities = Framework.Register(new EntityComponent(Templates));
        m_Entities.AddEntityGroup("Item");
        // The function gets the name behind the folder; null stands for a template that can't be
        // made.
        Templates.RegisterFolder("Item/", name => name == "missing" ? null : new Node(name));
    }

    [Fact]
    public void AnEntityShowsLaterThenAtOnceAndHidingALoadingOneCancelsIt()
    {
        m_Entities.ShowEntity<Thing>(-1, "Item/egg", "Item", userData: "a");
        m_Entities.ShowEntity<Thing>(-2, "Item/egg", "Item");
        // This one is still loading, so hiding it cancels the load and no entity appears under -2.
        m_Entities.HideEntity(-2);
        Assert.Null(m_Entities.GetEntity(-1));
        RunFrames(2);
        var egg = Assert.IsType<Thing>(m_Entities.GetEntity(-1));
        Assert.Null(m_Entities.GetEntity(-2));

        m_Entities.HideEntity(-1);
        // Hiding an id that is already hidden does nothing: the calls below list a single hide.
        m_Entities.HideEntity(-1);
        RunFrames(1);
        m_Entities.ShowEntity<Thing>(-3, "Item/egg", "Item", userData: "b");

        // The hidden entity is reused without waiting for a frame. It keeps its first
        // initialization, so init isn't called again.
        Assert.Same(egg, m_Entities.GetEntity(-3));
        Assert.Equal(["init", "show a", "hide", "show b"], egg.Calls);
    }

    [Fact]
    public void AttachedEntitiesHideWithTheirParentAndComeBackToTheirGroup()
    {
        m_Entities.ShowEntity<Thing>(-1, "Item/tree", "Item");
        m_Entities.ShowEntity<Thing>(-2, "Item/lamp", "Item");
        RunFrames(2);
        var tree = (Thing)m_Entities.GetEntity(-1)!;
        var lamp = (Thing)m_Entities.GetEntity(-2)!;
        m_Entities.AttachEntity(lamp, tree);
        Assert.Same(tree.Node, lamp.Node.Parent);

        m_Entities.HideEntity(tree);

        // Hiding the parent detaches the child first and then hides it. The user data is null,
        // which leaves nothing after "show ".
        Assert.Equal(["init", "show ", "attach", "detach", "hide"], lamp.Calls);
        Assert.False(m_Entities.HasEntity(-2));
        Assert.Same(m_Entities.GetEntityGroup("Item")!.Node, lamp.Node.Parent);
    }

    [Fact]
    public void AMissingTemplateIsReportedOnceAndTheIdIsFreeAgain()
    {
        int failed = 0;
        m_Entities.ShowFailed += (_, _) => failed++;
        m_Entities.ShowEntity<Thing>(-1, "Item/missing", "Item");
        // More frames than the failure needs, so a second report would be counted too.
        RunFrames(3);

        Assert.Equal(1, failed);
        Assert.False(m_Entities.IsLoadingEntity(-1) || m_Entities.HasEntity(-1));
    }

    private sealed class Thing : EntityLogic
    {
        public readonly List<string> Calls = [];

        protected internal override void OnInit(object? userData) => Calls.Add("init");

        protected internal override void OnShow(object? userData) => Calls.Add($"show {userData}");

        protected internal override void OnHide(bool isShutdown, object? userData) => Calls.Add("hide");

        protected internal override void OnAttachTo(EntityLogic parentEntity, Node parentNode, object? userData) => Calls.Add("attach");

        protected internal override void OnDetachFrom(EntityLogic parentEntity, object? userData) => Calls.Add("detach");
    }
}
