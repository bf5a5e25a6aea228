/*
 * Draws one thing of the board and animates it from the state its controller holds. The node
 * itself carries the map position, while m_AnimTarget beneath it carries lean, lift and scale, so
 * a pose can change during a move over the map. Refresh reads the record anew and has to be called
 * after the record changes. LeanTowards and SlideAside leave poses that last until Reform undoes
 * them.
 */
namespace Vantry.Game;

/// <summary>How a thing of the board looks and moves.</summary>
public sealed class ItemEntity : Node
{
    private const int c_ShownCount = 5, c_ShiningLevel = 5;

    private readonly ItemCtrl m_Ctrl;
    private readonly Node m_AnimTarget;
    private readonly SpriteNode m_Shadow, m_Body;
    private readonly Light? m_Light;
    private Node? m_Mounted, m_Padlock;
    private MapLabel? m_Count;
    /// <summary>
    /// The running move of the whole node, kept so that the next move or a lift can end it.
    /// </summary>
    private Owned? m_Motion;

    public ItemEntity(ItemCtrl ctrl) : base("Item")
    {
        m_Ctrl = ctrl;
        Attach(new SortingGroup { Layer = SortingLayers.ItemAndElf });
        // The shadow hangs on the node and not on m_AnimTarget, so it stays on the ground when the
        // body is lifted or leans.
        m_Shadow = Add(new SpriteNode(Sprites.Get("Map/shadow"))
        {
            LocalPosition = new Vector3(0, 0, 0.001f), LocalScale = new Vector3(0.7f * ctrl.Info.W, 0.7f * ctrl.Info.H, 1)
        });
        m_AnimTarget = Add(new Node("AnimTarget"));
        m_Body = m_AnimTarget.Add(new SpriteNode(Sprites.Get("Item/" + ctrl.Info.ItemDef.Prefab), "Body"));
        // Only the width counts, for both axes, so the picture keeps its proportions: at W 2 it is
        // twice as large as at W 1.
        float scale = ctrl.Info.ItemDef.UIScale * ctrl.Info.W;
        m_Body.LocalScale = new Vector3(scale, scale, 1);
        // The best things, and the windows of elves, shine at night.
        if (ctrl.Info.ItemDef.Level >= c_ShiningLevel || ctrl.Info.ItemDef.CustomFunction == Categories.ElfHouse)
        {
            m_Light = Attach(new Light { Offset = new Vector2(0, 2) });
        }
        Interactive = Attach(new MergeItemEntityInteractive((MergeItemCtrl)ctrl));
        if (ctrl.Info.ItemDef.CustomFunction == Categories.GlassPot)
        {
            Attach(new GlassPot((MergeItemCtrl)ctrl));
        }
        // Comes last, since it needs the body and the light to exist.
        Refresh();
    }

    public ItemCtrl Ctrl => m_Ctrl;
    public MergeItemEntityInteractive Interactive { get; }

    /// <summary>The info bar shows it.</summary>
    public bool m_InfoBarShowStatus { get; set; }

    /// <summary>Grey on dead land, with a padlock when it is locked, and with its product over it while taps are ready.</summary>
    public void Refresh()
    {
        var info = m_Ctrl.Info;
        m_Body.DeadGray = info.Dead ? 1 : 0;
        m_Light?.Radius = info.Dead ? 0 : 5;
        // True only when lock and padlock disagree, so repeated calls neither stack padlocks nor
        // rebuild one.
        if (info.IsLock != (m_Padlock != null))
        {
            m_Padlock?.Destroy();
            m_Padlock = info.IsLock ? Add(new SpriteNode(Sprites.Get("Common/qrhd_ts_lock")) { LocalPosition = new Vector3(1.5f, -0.4f, -0.001f) }) : null;
        }
        // The product shows only on living land, for things tapped once rather than twice, with a
        // tap left, and when what the tap creates is itself an item.
        bool isReady = !info.Dead && info.ItemDef is { ClickableGeneration: true, TapDouble: false } && info.ClickableNum > 0
            && GameEntry.ConfigTable.Tables.GetConfigIdType(info.ItemDef.TapCreate) == ConfigIdType.ItemId;
        // A product already shown is left alone, so its bobbing doesn't start over at each
        // Refresh.
        if (isReady && m_Mounted == null)
        {
            m_Mounted = m_AnimTarget.Add(new Node("Product") { LocalPosition = new Vector3(0, 3.1f, -0.001f), LocalScale = new Vector3(0.46f, 0.46f, 1) });
            m_Mounted.Add(new SpriteNode(Sprites.Get("Map/bubble")));
            var product = Sprites.Get(UIExtension.GetUIEntityAssetName(info.ItemDef.TapCreate));
            m_Mounted.Add(new SpriteNode(product) { LocalPosition = new Vector3(0, -0.9f, 0.0005f), LocalScale = new Vector3(0.95f, 0.95f, 1) });
            m_Mounted.MoveYTo(3.4f, 0.9f).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo);
        }
        else if (!isReady)
        {
            m_Mounted?.Destroy();
            m_Mounted = null;
        }
    }

    /// <summary>New on the board: it grows where it comes from, and hops to its place.</summary>
    public void AppearFrom(Vector3 start)
    {
        LocalPosition = start;
        m_AnimTarget.LocalScale = new Vector3(0.6f, 0.6f, 1);
        m_AnimTarget.ScaleTo(1, 0.25f).SetEase(Eases.OutBack);
        // Starts from the position set above and heads for the controller's tile; without a tile
        // the thing stays at its start.
        BackToMetaTile(0.25f);
        if (!m_Ctrl.Info.Dead)
        {
            // The delay equals the time of the hop, so the effect plays on landing.
            Scope.Delay(0.25f, () => Effects.Play("ObtainEff", this, new Vector3(0, 1.5f, 0.0005f)));
        }
        GameEntry.Sound.TryPlaySound(m_Ctrl.Info.ItemDef.CreateAudio, this);
    }

    public void BackToMetaTile(float seconds = 0.18f)
    {
        if (m_Ctrl.MetaTile is { } metaTile)
        {
            MoveOver(metaTile.Center, seconds);
        }
    }

    public void MoveOver(Vector3 place, float seconds)
    {
        // Two moves at once would both write the node's position, so the old one ends first.
        m_Motion?.End();
        m_Motion = this.MoveTo(place, seconds).SetEase(Eases.OutQuad);
    }

    /// <summary>A candidate of the merge that a drop would make.</summary>
    public void LeanTowards(Vector3 place)
    {
        var way = place - LocalPosition;
        Motions.EndAll(m_AnimTarget);
        // Leans 0.9 units towards the place however far it is: a way of (3, 4, 0) gives (0.54,
        // 0.72, 0). Within 0.1 units it doesn't lean, because normalizing a zero vector gives no
        // valid direction.
        m_AnimTarget.MoveTo(way.LengthSquared() > 0.01f ? Vector3.Normalize(way) * 0.9f : Vector3.Zero, 0.12f).SetEase(Eases.OutQuad);
        // This pulse loops without end; it stops only when the motions of m_AnimTarget are ended,
        // as Reform does.
        m_AnimTarget.ScaleTo(1.08f, 0.4f).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo);
        m_Body.Rim = SKColors.White;
    }

    /// <summary>A drop would push it from its place.</summary>
    public void SlideAside()
    {
        Motions.EndAll(m_AnimTarget);
        m_AnimTarget.MoveTo(new Vector3(-2, 0, 0), 0.2f).SetEase(Eases.OutQuad);
    }

    public void Reform()
    {
        Motions.EndAll(m_AnimTarget);
        m_AnimTarget.MoveTo(Vector3.Zero, 0.1f);
        m_AnimTarget.ScaleTo(1, 0.1f);
        m_Body.Rim = default;
    }

    public void ShowMergeCount(int count)
    {
        // The old label goes first, so a count of 0 simply clears it. Four partners and the
        // dragged thing show "x5"; a merge of three shows nothing.
        m_Count?.Destroy();
        m_Count = count >= c_ShownCount && SettingManager.Instance.Merger_NumSetting
            ? Add(new MapLabel($"x{count}") { LocalPosition = new Vector3(0, 6.5f, -0.01f) }) : null;
    }

    /// <summary>In the player's hand: above everything, larger, its shadow left on the ground.</summary>
    public void SetLifted(bool isLifted)
    {
        // Ends a move still under way, which would otherwise keep pulling the thing towards its
        // tile while it is held.
        m_Motion?.End();
        Get<SortingGroup>()!.Layer = isLifted ? SortingLayers.Default : SortingLayers.ItemAndElf;
        m_AnimTarget.ScaleTo(isLifted ? 1.2f : 1, 0.12f).SetEase(Eases.OutQuad);
        m_AnimTarget.MoveTo(new Vector3(0, isLifted ? 1.2f : 0, 0), 0.12f).SetEase(Eases.OutQuad);
        m_Shadow.Color = SKColors.White.Fade(isLifted ? 0.6f : 1);
        m_Body.Rim = isLifted ? Theme.Gold.Light(0.3f) : default;
    }

    public void PlayClickAnim()
    {
        Motions.EndAll(m_AnimTarget);
        // Set at once to wide and flat, then sprung back to normal size, which reads as a squeeze
        // under the finger.
        m_AnimTarget.LocalScale = new Vector3(1.12f, 0.88f, 1);
        m_AnimTarget.ScaleTo(1, 0.35f).SetEase(Eases.OutBack);
    }
}
