namespace Vantry.Game;

/// <summary>Lets the player guess the ingredients of a recipe. Each one may be any item of a given kind, and guessing is free.</summary>
public sealed class CookbookDevelopmentForm : UGuiForm
{
    private const float c_FlightSeconds = 0.3f;
    private const float c_EffectSeconds = 3.7f;

    private readonly List<Riddle> m_Materials = [];
    private ScenePage m_Page = null!;
    private LinearBox m_Slots = null!;
    private Text m_TxtRiddle = null!;
    private ListView m_Adapter = null!;
    private UINode m_Mask = null!;
    private UINode m_DevelopmentStatus = null!;
    private UINode m_EffectParent = null!;
    private DRHomeItemDef m_DRHomeItemDef = null!;
    private int m_CurrIndex;

    private Riddle Current => m_Materials[m_CurrIndex];

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Backdrops.Country("house", 1.5f, -30), 700, SheetStyle.Wood) { MinHeight = 300, Close = Close };
        m_Page.Scene.With(
            new ElfView(Species.Ladlekin, ElfBody.Idle, 380).StandingAt(140, 668),
            new Surface("Speech", PageSurfaces.SpeechBubble, 34)
                .FromTopLeft(236, 128, 486, 176)
                .With(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtRiddle).Stretched(26, 14, 26, 14)),
            new Surface("Shelf", PageSurfaces.Shelf, 16).FromTopLeft(244, 536, 492, 62),
            Ui.Row().As(out m_Slots).FromTopLeft(250, 392, 480, 196)
        );
        m_Slots.MainAlign = Align.Center;
        m_Slots.Gap = 6;
        m_Adapter = new ListView(static () => new UINode("Cell"), Bind)
        {
            Columns = 5,
            CellSize = new Vector2(128, 146),
            Gap = 10,
        };
        m_Page.SetContent(Ui.Column(Ui.Text(Texts.Get("UI/Kitchen/Guess"), Role.Heading, 0.5f), m_Adapter.Flexible()));
        m_Page.SetButtons(Ui.Button(Texts.Get("UI/Kitchen/TryIt"), Theme.Go, OnBtnSubmit).Named("BtnSubmit"));
        m_Page.Add(
            new Surface("Process", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Veil.Fade(0.6f))), 0)
            {
                IsPressTarget = true,
            }
                .As(out m_DevelopmentStatus)
                .Stretched(-2000, 0, -2000)
        );
        m_DevelopmentStatus.Add(new Surface("Pot", KitchenSurfaces.Pot, 30).Sized(480, 380).AtAnchor(0.5f, 0.5f, 0, -60));
        m_DevelopmentStatus.Add(Ui.Box(10, 10).As(out m_EffectParent).AtAnchor(0.5f, 0.5f, 0, 110));
        m_Page.Add(
            new UINode("Mask") { IsPressTarget = true }
                .As(out m_Mask)
                .Stretched()
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var tables = GameEntry.ConfigTable.Tables;
        int id = (int)userData!;
        m_DRHomeItemDef = tables.DTHomeItemDef[id];
        m_Page.Sign.SetTitle(tables.DTCookbook.GetByCookbookID(id)!.FoodID_Ref!.Name);
        m_DevelopmentStatus.ActiveSelf = false;
        m_Mask.ActiveSelf = false;
        foreach (var need in m_DRHomeItemDef.ProductNeeded)
        {
            int index = m_Materials.Count;
            var slot = new Riddle(tables.DTHomeItemDef[need.ID]);
            slot.Clicked += () => OnSwitchMaterial(index);
            m_Materials.Add(m_Slots.Add(slot));
        }

        m_CurrIndex = -1;
        OnSwitchMaterial(0);
        GuideManager.Instance.CheckGuide(GuideID.BuildGuide_ChaGaoFang2, GuideID.None);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Materials.Clear();
        m_Slots.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void OnSwitchMaterial(int index)
    {
        if (index == m_CurrIndex)
        {
            return;
        }

        m_CurrIndex = index;
        for (int i = 0; i < m_Materials.Count; i++)
        {
            m_Materials[i].Select(i == index);
        }

        m_TxtRiddle.Value = Current.Desc;
        m_Adapter.SetCount(Current.Candidates.Count);
    }

    private void Bind(UINode cell, int index)
    {
        cell.DestroyChildren();
        var row = Current.Candidates[index];
        var button = cell.Add(new Button($"{row.ID}").Stretched());
        button.Add(Ui.Card(row.ID == Current.Choice).Stretched());
        var picture = button.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(row.ID), 92).AtAnchor(0.5f, 1, 0, -8));
        button.Add(Ui.Text(row.Name, Role.Note, 0.5f).Sized(116, 30).AtAnchor(0.5f, 0, 0, 8));
        button.Clicked += () => OnAdapterItemClick(row, picture);
    }

    private void OnAdapterItemClick(DRHomeItemDef row, UINode picture)
    {
        var slot = Current;
        if (row.ID == slot.Choice)
        {
            return;
        }

        var flying = m_Page.Overlay.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(row.ID), 92).AtAnchor(0.5f, 0.5f));
        flying.LocalPosition = m_Page.Overlay.ToLocal(picture.ToWorld((new Vector2(0.5f) - picture.Pivot) * picture.Size)).ToVector3();
        slot.Choose(row);
        m_Adapter.Rebind();
        m_Mask.ActiveSelf = true;
        GameEntry.Sound.PlayUISound(SoundId.Load);
        flying
            .MoveTo(m_Page.Overlay.ToLocal(slot.Middle).ToVector3(), c_FlightSeconds)
            .OnComplete(() =>
            {
                flying.Destroy();
                slot.ShowChoice();
                m_Mask.ActiveSelf = false;
                int nextEmpty = m_Materials.FindIndex(static slot => slot.Choice == 0);
                if (nextEmpty >= 0)
                {
                    OnSwitchMaterial(nextEmpty);
                }
            });
    }

    private void OnBtnSubmit()
    {
        if (m_Materials.Exists(static slot => slot.Choice == 0))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/MissingIngredients"));
            return;
        }

        // The result covers the button, so that the player can't guess again before it is gone.
        m_DevelopmentStatus.ActiveSelf = true;
        WhileOpen.OpenUIEffect("Effect/CookieGame/CookbookDevelopmentProcess", new UIEffectItemParam { parent = m_EffectParent });
        WhileOpen.Delay(c_EffectSeconds, CheckAnswers);
    }

    private void CheckAnswers()
    {
        int id = m_DRHomeItemDef.ID;
        if (m_Materials.TrueForAll(static slot => slot.Choice == slot.Answer))
        {
            CookingMgr.Instance.CookbookDevelopmen(id);
            GameEntry.UI.OpenUIForm(UIFormId.CookbookDevelopmentSuccessForm, id);
        }
        else
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.CookbookDevelopmentFailureForm,
                new CookbookDevelopmentFailureFormParam(id, CookingFailure.WrongGuess)
            );
        }

        Close();
    }

    /// <summary>One ingredient to be guessed, and the player's choice for it.</summary>
    private sealed class Riddle : Button
    {
        private readonly Surface m_Card;
        private readonly Surface m_Glow;
        private readonly Image m_Picture;
        private readonly Text m_ImgAdd;
        private readonly Text m_TxtName;
        private DRHomeItemDef? m_Row;

        public Riddle(DRHomeItemDef answer)
            : base("Riddle")
        {
            Answer = answer.ID;
            Candidates =
            [
                .. GameEntry
                    .ConfigTable.Tables.DTHomeItemDef.DataList.Where(row => row.HomeItemType == answer.HomeItemType)
                    .OrderBy(static row => row.ID),
            ];
            Desc = Texts.Get(answer.KeyDesc);
            this.Sized(116, 180);
            m_Glow = Add(Ui.Glow(190, Theme.Buy).AtAnchor(0.5f, 0.5f, 0, 6));
            m_Card = Add(
                new Surface("Dish", PageSurfaces.Dish) { Variant = 1, Color = Theme.Cream }
                    .Sized(114, 92)
                    .AtAnchor(0.5f, 0.5f, 0, 6)
            );
            m_ImgAdd = m_Card.Add(Ui.OutlinedText("?", 52, Theme.FrameDark).Sized(60, 60).AtAnchor(0.5f, 0.5f));
            m_Picture = Add(new Image().Sized(92).AtAnchor(0.5f, 0.5f, 0, 12));
            m_TxtName = Add(Ui.Text("???", Role.Label, 0.5f).Sized(116, 32).AtAnchor(0.5f, 0, 0, -2));
        }

        public string Desc { get; }
        public int Answer { get; }
        public List<DRHomeItemDef> Candidates { get; }

        /// <summary>The chosen item's id; 0 if nothing is chosen.</summary>
        public int Choice => m_Row?.ID ?? 0;
        public Vector2 Middle => m_Picture.ToWorld((new Vector2(0.5f) - m_Picture.Pivot) * m_Picture.Size);

        public void Select(bool isSelected)
        {
            m_Glow.ActiveSelf = isSelected;
            LocalScale = new Vector3(isSelected ? 1 : 0.88f);
        }

        /// <summary>Stores the choice. Its picture appears when the flying item arrives.</summary>
        public void Choose(DRHomeItemDef row)
        {
            m_Row = row;
            m_Picture.Sprite = null;
        }

        public void ShowChoice()
        {
            m_Picture.Sprite = Sprites.Get(UIExtension.GetUIEntityAssetName(Choice));
            m_TxtName.Value = m_Row!.Name;
            m_ImgAdd.ActiveSelf = false;
        }
    }
}
