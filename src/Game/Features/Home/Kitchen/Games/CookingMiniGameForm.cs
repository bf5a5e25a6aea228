/*
 * Runs a timing game in which taps throw ingredients from a counter into a pot in recipe order.
 * OnOpen fills the lists from the recipe and starts the pointer; a tap then goes through
 * OnBtnClick to Throw or to a plain miss, and both end in FinishThrow. That method reports the
 * dish, opens the failure form or lets the player tap again. The touch pad is switched off from
 * the tap until then, so one throw is resolved at a time. The index of the next ingredient and the
 * remaining chances decide the outcome.
 */
namespace Vantry.Game;

/// <summary>
/// The game for dishes that the player hasn't mastered: a pointer moves along the counter, and a tap throws the ingredient below it into the pot. The
/// ingredients have to go in in the right order, and only a few mistakes are allowed.
/// </summary>
public sealed class CookingMiniGameForm : UGuiForm
{
    private const float c_MaxPointerX = 345;
    /// <summary>
    /// Half the width of a PotCube (127). The places are 172 apart, so hit ranges never overlap,
    /// and a strip of 45 between neighbours counts as a miss.
    /// </summary>
    private const float c_HitDistance = 63.5f;
    /// <summary>
    /// One crossing of the counter takes this divided by the recipe's LineSpeed, in seconds: a
    /// speed of 25 gives 2 seconds.
    /// </summary>
    private const float c_CrossingLength = 50;
    private const float c_FlightSeconds = 0.5f;
    private const float c_MissSeconds = 0.3f;
    private const float c_PotSeconds = 0.6f;
    private const int c_Places = 4;

    private static readonly Vector2 s_PotMouth = new(375, 430);

    /// <summary>
    /// The ids in the order they must be thrown. m_Materials holds the matching pictures at the
    /// same indexes.
    /// </summary>
    private readonly List<int> m_MaterialConfigIds = [];
    private readonly List<UINode> m_Materials = [];
    private readonly List<UINode> m_ImgChances = [];
    private readonly PotCube[] m_Cubes = new PotCube[c_Places];
    private CookingMiniGameFormParam m_Param = null!;
    private DRCookbook m_CookbookDef = null!;
    private int m_CurrMaterialConfigIdIndex;
    private int m_ResidueChance;
    private float m_PointerTime;

    private ScenePage m_Page = null!;
    private UINode m_Pot = null!;
    private UINode m_Pointer = null!;
    private UINode m_Track = null!;
    private UINode m_Thrown = null!;
    private LinearBox m_MaterialRow = null!;
    private LinearBox m_ChanceRow = null!;
    private TouchPad m_ClickBoardObj = null!;

    private bool HasAll => m_CurrMaterialConfigIdIndex >= m_MaterialConfigIds.Count;
    /// <summary>
    /// Valid only while HasAll is false; after the last ingredient the index is past the end of the
    /// list.
    /// </summary>
    private int NextMaterial => m_MaterialConfigIds[m_CurrMaterialConfigIdIndex];

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Backdrops.Country("house", 1.7f, -40), 470, SheetStyle.Wood) { Close = Close };
        m_Page
            .Scene.Add(new Surface("Slip", PageSurfaces.Slip, 20).Sized(520, 116).CenteredAt(375, 190))
            .Add(Ui.Row().As(out m_MaterialRow).Stretched(16, 8, 16, 12));
        m_Page.Scene.Add(Ui.Row().As(out m_ChanceRow).Sized(200, 52).CenteredAt(375, 286));
        m_MaterialRow.MainAlign = Align.Center;
        m_MaterialRow.Gap = 22;
        m_ChanceRow.MainAlign = Align.Center;
        m_ChanceRow.Gap = 6;
        m_Page.Scene.Add(new Smoke(2).CenteredAt(s_PotMouth.X, s_PotMouth.Y));
        m_Pot = new Surface("Pot", KitchenSurfaces.Pot, 30).Sized(480, 380).AtAnchor(0.5f, 0);
        m_Page.Scene.Add(Ui.Box(480, 380, m_Pot).StandingAt(375, 842));
        m_Page.Overlay.Add(Ui.Box(750, 200).As(out m_Track).CenteredAt(375, 1040));
        m_Track.Add(new Surface("Shelf", PageSurfaces.Shelf, 16).Sized(710, 24).AtAnchor(0.5f, 0, 0, 10));
        for (int i = 0; i < c_Places; i++)
        {
            // The centres lie at -258, -86, 86 and 258 from the middle of the track, the same
            // scale the pointer uses, so the two X values can be compared directly.
            m_Cubes[i] = m_Track.Add(new PotCube()).AtAnchor(0.5f, 0, (i - 1.5f) * 172, 30);
        }

        m_Track.Add(new Surface("Pointer", Point, 6).As(out m_Pointer).Sized(44, 40).AtAnchor(0.5f, 1, 0, 10));
        m_Page.Overlay.Add(new UINode("Thrown").As(out m_Thrown).Stretched());
        m_Page.Overlay.Add(Ui.BalancedText(Texts.Get("UI/Kitchen/Game/Pot"), 640, Role.Body).CenteredAt(375, 1218));
        m_Page.Overlay.Add(new TouchPad("ClickBoard").As(out m_ClickBoardObj).StretchedOverWindow(top: 170));
        m_ClickBoardObj.Pressed += _ => OnBtnClick();
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (CookingMiniGameFormParam)userData!;
        m_CookbookDef = GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(m_Param.ConfigId)!;
        m_Page.Sign.SetTitle(m_CookbookDef.FoodID_Ref!.Name);
        m_ResidueChance = m_CookbookDef.MissChance;
        m_CurrMaterialConfigIdIndex = 0;
        m_PointerTime = 0;
        m_Pot.LocalScale = Vector3.One;
        m_Pot.LocalEulerAngles = Vector3.Zero;
        // This appends, so it relies on OnClose having emptied the lists.
        m_MaterialConfigIds.AddRange(m_CookbookDef.CookbookID_Ref!.ProductNeeded.Select(static material => material.ID));
        foreach (int id in m_MaterialConfigIds)
        {
            m_Materials.Add(m_MaterialRow.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(id), 82)));
        }

        for (int i = 0; i < m_ResidueChance; i++)
        {
            m_ImgChances.Add(m_ChanceRow.Add(Ui.Picture("Attribute/Spoon", 48)));
        }

        // Needs the ids and the index set above, because it reads NextMaterial.
        InitCube();
        m_ClickBoardObj.ActiveSelf = true;
        // Places the pointer straight away instead of leaving it where the last game ended until
        // the next frame.
        MovePointer();
        WhileOpen.EachFrame(MovePointer);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_MaterialConfigIds.Clear();
        m_Materials.Clear();
        m_ImgChances.Clear();
        m_MaterialRow.DestroyChildren();
        m_ChanceRow.DestroyChildren();
        m_Thrown.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    // The pointer moves back and forth, faster for harder recipes.
    private void MovePointer()
    {
        m_PointerTime += Clock.Delta * m_CookbookDef.LineSpeed / c_CrossingLength;
        // Folds the running time into a there-and-back path. A time of 0 gives X = -345, 0.25
        // gives -172.5, 1 gives 345, and 1.5 is folded to 0.5, which gives 0 on the way back.
        float way = m_PointerTime % 2;
        m_Pointer.AnchoredPosition = m_Pointer.AnchoredPosition with { X = c_MaxPointerX * (2 * (way > 1 ? 2 - way : way) - 1) };
    }

    // The ingredient that is needed next always lies on the counter.
    private void InitCube()
    {
        // Counts among the three filled places, skipping the empty one. With empty = 1 and needed
        // = 1, the needed ingredient lands in the third place (i = 2). The other two are random
        // and may repeat it.
        int needed = Random.Shared.Next(c_Places - 1);
        int empty = Random.Shared.Next(c_Places);
        int place = 0;
        for (int i = 0; i < c_Places; i++)
        {
            if (i == empty)
            {
                m_Cubes[i].Hide();
            }
            else
            {
                m_Cubes[i].Show(place++ == needed ? NextMaterial : PickRandomMaterial(), isPopping: false);
            }
        }
    }

    private void ShowNewCube()
    {
        // Two places are hidden here, the one that was free before and the one just thrown from.
        // Filling one of them at random keeps three filled and one free, and the needed ingredient
        // is chosen if no place offers it.
        PotCube[] hidden = [.. m_Cubes.Where(static cube => !cube.ActiveSelf)];
        hidden[Random.Shared.Next(hidden.Length)]
            .Show(m_Cubes.Any(cube => cube.ConfigId == NextMaterial) ? PickRandomMaterial() : NextMaterial, isPopping: true);
    }

    private int PickRandomMaterial() => m_MaterialConfigIds[Random.Shared.Next(m_MaterialConfigIds.Count)];

    private void OnBtnClick()
    {
        // Blocks further taps until FinishThrow switches the pad on again.
        m_ClickBoardObj.ActiveSelf = false;
        float x = m_Pointer.AnchoredPosition.X;
        if (m_Cubes.FirstOrDefault(cube => cube.ActiveSelf && MathF.Abs(cube.AnchoredPosition.X - x) < c_HitDistance) is { } hit)
        {
            Throw(hit);
            return;
        }

        // The tap hit no ingredient: it costs a chance, and the wait lasts as long as the spoon
        // takes to shrink.
        PlayPot(false);
        LoseChance();
        WhileOpen.Delay(c_MissSeconds, FinishThrow);
    }

    private void Throw(PotCube cube)
    {
        // Remembered now, because the index moves on below and NextMaterial then means a different
        // ingredient.
        bool isRight = cube.ConfigId == NextMaterial;
        if (isRight)
        {
            // Takes the current picture and then advances. This must precede ShowNewCube, which
            // has to offer the new next ingredient.
            var done = m_Materials[m_CurrMaterialConfigIdIndex++];
            done.ScaleTo(new Vector3(0, 1, 1), 0.2f);
        }

        // Built before Hide, which resets the cube's ConfigId to 0.
        var picture = Ui.Picture(UIExtension.GetUIEntityAssetName(cube.ConfigId), 112).AtAnchor(0.5f, 0.5f);
        var thrown = m_Thrown.Add(Ui.Box(112, 112, picture).CenteredAt(375 + cube.AnchoredPosition.X, 1040));
        cube.Hide();
        // After the last ingredient there is no NextMaterial to look up, so the counter isn't
        // refilled.
        if (!HasAll)
        {
            ShowNewCube();
        }

        if (!isRight)
        {
            LoseChance();
        }

        var from = thrown.AnchoredPosition;
        // Relative to the starting point: a cube at X = 258 flies 258 to the left and 1040 - 430 -
        // 50 = 560 up. The sine below adds an arc that peaks at 120 halfway.
        var to = from + new Vector2(s_PotMouth.X - 375 - cube.AnchoredPosition.X, 1040 - s_PotMouth.Y - 50);
        WhileOpen
            .Tween(
                0,
                1,
                c_FlightSeconds,
                part => thrown.AnchoredPosition = Vector2.Lerp(from, to, part) + new Vector2(0, MathF.Sin(part * MathF.PI) * 120)
            )
            .OnComplete(() =>
            {
                PlayPot(isRight);
                picture.ScaleTo(0, 0.2f);
                // An ordinary throw waits 0.2 seconds for the picture to shrink. One that
                // completes the recipe or uses up the last chance waits 0.6 longer, so the pot's
                // motion can finish before the form closes.
                WhileOpen.Delay(
                    0.2f + (HasAll ? c_PotSeconds : 0) + (m_ResidueChance < 1 ? c_PotSeconds : 0),
                    () =>
                    {
                        thrown.Destroy();
                        FinishThrow();
                    }
                );
            });
    }

    private void LoseChance()
    {
        // Spoons vanish from the first to the last: of 3 chances, the first loss takes index 0 and
        // the second index 1. The index depends on the count before it drops, so the order of
        // these lines matters.
        m_ImgChances[m_CookbookDef.MissChance - m_ResidueChance].ScaleTo(0, c_MissSeconds);
        m_ResidueChance--;
    }

    private void FinishThrow()
    {
        if (HasAll)
        {
            var onComplete = m_Param.OnComplete;
            // Perfect means that no chance was lost. OnComplete is invoked on this branch only, so
            // a failed game never reports a dish.
            bool isPerfect = m_ResidueChance >= m_CookbookDef.MissChance;
            onComplete?.Invoke(isPerfect);
            Close();
        }
        else if (m_ResidueChance <= 0)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.CookbookDevelopmentFailureForm,
                new CookbookDevelopmentFailureFormParam(m_Param.ConfigId, CookingFailure.Burnt)
            );
            Close();
        }
        else
        {
            m_ClickBoardObj.ActiveSelf = true;
        }
    }

    // The pot hops after the right ingredient, and shakes after a wrong one.
    private void PlayPot(bool isRight)
    {
        // After a miss the pad returns in 0.3 seconds while the shake lasts 0.6, so a new motion
        // can start during the old one. SetTarget below ties the tween to the pot for this call.
        Motions.EndAll(m_Pot);
        if (isRight)
        {
            Effects.PlayInForm(HasAll ? "MergeFiveEff" : "MergeEff", this, new Vector2(0, 190));
        }

        WhileOpen
            .Tween(
                0,
                1,
                c_PotSeconds,
                part =>
                {
                    // Falls from 1 through 0.25 at the halfway point to 0, so the swing dies away
                    // and the pot ends at its normal scale and angle.
                    float left = (1 - part) * (1 - part);
                    m_Pot.LocalScale = isRight
                        ? new Vector3(1 + MathF.Sin(part * 12) * 0.08f * left, 1 - MathF.Sin(part * 12) * 0.08f * left, 1)
                        : Vector3.One;
                    m_Pot.LocalEulerAngles = new Vector3(0, 0, isRight ? 0 : MathF.Sin(part * 30) * 7 * left);
                }
            )
            .SetTarget(m_Pot);
    }

    private static void Point(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawShaded(Pen.RoundedPolygon(6, rect.Left, rect.Top, rect.Right, rect.Top, rect.MidX, rect.Bottom), Theme.Stop, 3, 4);

    /// <summary>A place on the counter, with or without an ingredient.</summary>
    private sealed class PotCube : UINode
    {
        private readonly Image m_Picture;

        public PotCube()
            : base("PotCube", 127, 127)
        {
            Add(
                new Surface("Dish", PageSurfaces.Dish) { Color = Theme.Cream }
                    .Sized(127, 96)
                    .AtAnchor(0.5f, 0)
            );
            m_Picture = Add(new Image().Sized(104).AtAnchor(0.5f, 1, 0, 6));
        }

        /// <summary>The ingredient's id; 0 for none.</summary>
        public int ConfigId { get; private set; }

        public void Show(int configId, bool isPopping)
        {
            Name = $"{configId}";
            ConfigId = configId;
            ActiveSelf = true;
            m_Picture.Sprite = Sprites.Get(UIExtension.GetUIEntityAssetName(configId));
            LocalScale = isPopping ? Vector3.Zero : Vector3.One;
            if (isPopping)
            {
                this.ScaleTo(1, 0.3f);
            }
        }

        public void Hide()
        {
            // Clearing the id keeps a hidden cube from counting as the needed ingredient in
            // ShowNewCube.
            ConfigId = 0;
            ActiveSelf = false;
        }
    }
}
