/*
 * Builds a signboard in the world from the state of one FogArea and keeps it up to date.
 * RefreshUnlock reads the progress from the area, once at the start and again whenever the elf
 * power changes, and switches between two looks: price with icon, or ready with a bouncing arrow.
 * A tap on the collider goes to the nested interactive, which either asks the server to clear the
 * area or opens the form about it.
 */
namespace Vantry.Game;

/// <summary>The signboard on a part of the map in fog: what it asks for, and how much of it the player has.</summary>
public sealed class FogUnlockSign : Node
{
    private readonly FogArea m_Area;
    private readonly Text m_Text;
    private readonly Bar m_Bar;
    private readonly Image m_Icon;
    private SpriteNode? m_Arrow;

    public FogUnlockSign(FogArea area) : base("FogUnlockSign")
    {
        m_Area = area;
        LocalPosition = area.UIFogUnlockSignPos ?? Vector3.Zero;
        Attach(new SortingGroup { Layer = SortingLayers.ItemAndElf, Order = 1 });
        Add(new SpriteNode(Sprites.Get("Map/sign")));
        m_Text = Ui.Text("", Role.Label, 0.5f);
        m_Text.TypeSize = 30;
        m_Bar = new Bar(Theme.Go);
        m_Icon = Ui.Picture("Item/Currency/6", 34);
        var content = Ui.Box(148, 52, m_Text.Over(4, 20, 4), m_Bar.Over(8, 3, 8, 31), m_Icon.At(0, 1, 2, 2));
        var board = Add(new WorldCanvas(content) { LocalPosition = new Vector3(0, 0.95f, -0.001f) });
        board.LocalScale = new Vector3(0.05f, 0.05f, 1);
        Attach(new BoxCollider { Size = new Vector2(8.4f, 5.4f), Offset = new Vector2(0, 0.6f) });
        InteractiveComponent = Attach(new FogUnlockSignInteractive(area));
        // Follows the camera's readable scale in every frame, in width and height only; depth
        // stays 1.
        Scope.EachFrame(() => LocalScale = new Vector3(new Vector2(CameraManager.ReadableScale), 1));
        Scope.Subscribe<ElfPowerUpdateEventArgs>(_ => RefreshUnlock());
        RefreshUnlock();
    }

    public EntityInteractive InteractiveComponent { get; }

    public void RefreshUnlock()
    {
        int have = m_Area.GetUnlockProgress(), needed = m_Area.DefConditionParam;
        bool fits = m_Area.FitsUnlockCondition();
        // The icon is shown exactly when the number is; the spaces before the number keep it clear
        // of the icon.
        m_Text.Value = fits ? Texts.Say("可解锁") : $"    {needed}";
        m_Icon.ActiveSelf = !fits;
        // At least 1 as divisor, so that a need of 0 doesn't divide by zero. With 30 of 50 the bar
        // stands at 0.6.
        m_Bar.Value = have / (float)Math.Max(1, needed);
        // The caption stops at the need: 70 of 50 reads "50/50".
        m_Bar.Caption = $"{Math.Min(have, needed)}/{needed}";
        // This runs at every change of power, so the field guards against a second arrow. The
        // bounce has no end of its own; it lasts until the arrow is destroyed.
        if (fits && m_Arrow == null)
        {
            m_Arrow = Add(new SpriteNode(Sprites.Get("Map/arrow")) { LocalPosition = new Vector3(0, 5.4f, -0.002f) });
            m_Arrow.MoveYTo(4.6f, 0.5f).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo);
        }
        else if (!fits)
        {
            m_Arrow?.Destroy();
            m_Arrow = null;
        }
    }

    private sealed class FogUnlockSignInteractive(FogArea area) : EntityInteractive
    {
        public override void SelectOver(float selectTime)
        {
            GameEntry.Sound.PlayUISound(10000);
            // Asked anew at the tap, not taken from what the sign last showed.
            if (area.FitsUnlockCondition())
            {
                FogMgr.UnlockFogArea(area);
            }
            else
            {
                GameEntry.UI.OpenUIForm(UIFormId.UnlockMergeFogForm, area.Id);
            }
        }
    }
}
